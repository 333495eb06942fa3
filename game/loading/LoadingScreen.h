#pragma once

#include <string>
#include <vector>

#include "engine/content/Asset.h"
#include "engine/content/Loads.h"
#include "engine/reactive/Property.h"
#include "framework/core/SequenceSSM.h"
#include "framework/localization/LocalizableText.h"

namespace dawn {

// How far the loading bar stands at the marks on the way.
struct LoadingStates {
    static constexpr float JustStarted = 0.15f, AfterCacheCleared = 0.2f, AfterAddressablesInitialized = 0.5f,
                           AfterTimeReceived = 0.55f, AfterAppSystems = 0.75f, RemoteFinished = 0.9f,
                           SceneLoaded = 0.93f, BeforeCenterPrepared = 0.95f, AfterCenterPrepared = 0.99f;
};

// What covers the game while it loads: a bar, a tip, and how far a download is. It has all that its picture needs, and
// works before there is any content.
class LoadingScreen {
public:
    static LoadingScreen& Get();

    // `reset` lets the bar begin anew, `updateTip` shows another tip.
    void Show(float progress, bool reset, bool updateTip);
    void Hide();

    const Property<bool>& IsShown() const { return isShown; }
    const Property<float>& Progress() const { return progress; }
    // The bar runs to the present value from 0, not from where it stood.
    bool BeginsAnew() const { return beginsAnew; }
    const Property<std::string>& Tip() const { return tip; }
    // Empty while there was none.
    const Property<std::string>& DownloadText() const { return downloadText; }

private:
    void ShowTip();
    void FollowDownload(const LoadHandle& download);

    Property<bool> isShown;
    Property<float> progress;
    bool beginsAnew = false, isTipDue = false, isDownloading = false;
    Property<std::string> tip, downloadText;
    Lifetime showing;
};

class LoadingTips : public Asset {
public:
    std::vector<LocalizableText> tips;
    void Describe(Fields& fields) override;
};

enum class SizeFormat { HideSize, Kilobytes, Megabytes };
// Says how far a download is: "45% (2/5Mb)".
std::string DownloadProgressText(int64_t loaded, int64_t total, SizeFormat format);

// ---- as steps of a sequence ----

StackState SetLoadingState(float progress, bool reset = false, bool updateTip = false);
StackState HideLoadingScreen();

}  // namespace dawn
