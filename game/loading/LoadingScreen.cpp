/*
 * Keeps what the loading picture shows in properties that a view can subscribe to. Show moves the
 * bar and may ask for a tip; when the screen was hidden, it also begins to listen for download
 * messages, which FollowDownload turns into text. The listening and the following both hang on the
 * lifetime `showing`, which Hide renews.
 */
#include "game/loading/LoadingScreen.h"

#include "engine/base/Fields.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "engine/random/Picks.h"
#include "engine/text/Format.h"
#include "framework/assets/StartUpAssets.h"
#include "framework/core/MessageService.h"
#include "framework/localization/Localization.h"

namespace dawn {

LoadingScreen& LoadingScreen::Get() { return Frame::Get().Own<LoadingScreen>(); }

void LoadingScreen::Show(float value, bool reset, bool updateTip) {
    // Set before `progress`, because LoadingCover asks BeginsAnew while it is being told of the
    // new progress.
    beginsAnew = reset;
    progress = value;
    // A wish for a tip stays due until one could be shown, so a later Show without `updateTip` can
    // still fulfil it.
    isTipDue |= updateTip;
    ShowTip();
    if (isShown) return;
    isShown = true;
    Message::Receive<RemoteDownloadMessage>().Subscribe(
        showing, [this](const RemoteDownloadMessage& message) { FollowDownload(message.handle); });
}

void LoadingScreen::Hide() {
    showing.Renew();
    // The loop in FollowDownload ends with `showing` and may not reach the line that clears this
    // flag. Left set, it would keep later downloads from being followed.
    isDownloading = false;
    downloadText = "";
    isShown = false;
}

// The first is asked for before there are any texts.
void LoadingScreen::ShowTip() {
    const auto* tips = isTipDue ? Assets::Get().FindUnique<LoadingTips>() : nullptr;
    if (!tips || Localization::Get().IsEmpty()) return;
    tip = RandomElement(tips->tips).Localize();
    isTipDue = false;
}

// One at a time, from its beginning to its end.
void LoadingScreen::FollowDownload(const LoadHandle& download) {
    if (std::exchange(isDownloading, true)) return;
    downloadText = "0%";
    Start(showing, [this, download](CancellationToken cancel) -> Task<> {
        while (download.IsValid() && !download.IsDone()) {
            downloadText = DownloadProgressText(download.BytesLoaded(), download.BytesTotal(), SizeFormat::Megabytes);
            co_await Seconds(0.1, cancel);
        }
        if (download.HasSucceeded()) downloadText = "100%";
        isDownloading = false;
    });
}

void LoadingTips::Describe(Fields& fields) { FIELDS(tips); }

std::string DownloadProgressText(int64_t loaded, int64_t total, SizeFormat format) {
    // A total of 0 gives 0% instead of a division by zero. The percentage is rounded, but the
    // sizes below are cut: 2.5 of 5.5 megabytes reads 45% (2/5Mb).
    const int percent = total > 0 ? RoundToInt(100.0 * static_cast<double>(loaded) / static_cast<double>(total)) : 0;
    if (format == SizeFormat::HideSize) return Format("{0}%", percent);
    const bool inMegabytes = format == SizeFormat::Megabytes;
    const int64_t unit = inMegabytes ? 1'048'576 : 1024;
    return Format("{0}% ({1}/{2}{3})", percent, loaded / unit, total / unit, inMegabytes ? "Mb" : "Kb");
}

StackState SetLoadingState(float progress, bool reset, bool updateTip) {
    return [=] { LoadingScreen::Get().Show(progress, reset, updateTip); };
}

StackState HideLoadingScreen() {
    return [] { LoadingScreen::Get().Hide(); };
}

}  // namespace dawn
