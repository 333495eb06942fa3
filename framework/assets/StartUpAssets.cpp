#include "framework/assets/StartUpAssets.h"

#include "engine/base/Log.h"
#include "engine/content/Downloads.h"
#include "engine/frame/Frame.h"
#include "framework/core/Messages.h"

namespace dawn {

StackState ClearOldCacheState() {
    return [] { Downloads::Get().DeleteUnused(12 * 24 * 3600); };
}

namespace {

// Gives a load back at the end, also while it runs.
struct Held : LoadHandle {
    explicit Held(LoadHandle handle) : LoadHandle(std::move(handle)) {}
    Held(const Held&) = delete;
    ~Held() { Release(); }
};

// Gives false when the load failed, or no byte came for that long.
Task<bool> EndsWell(LoadHandle load, double timeout, CancellationToken cancel) {
    int64_t bytes = 0;
    double lastNews = Frame::Get().GameTime();
    while (!load.IsDone()) {
        if (std::exchange(bytes, load.BytesLoaded()) != load.BytesLoaded()) lastNews = Frame::Get().GameTime();
        if (Frame::Get().GameTime() - lastNews > timeout) co_return false;
        co_await NextFrame(cancel);
    }
    co_return load.HasSucceeded();
}

Task<bool> Fetch(std::string label, double timeout, CancellationToken cancel) {
    const Held size(Downloads::Get().SizeOf(label));
    if (!co_await EndsWell(size, timeout, cancel)) co_return false;
    if (size.Result<int64_t>() == 0) co_return true;
    const Held download(Downloads::Get().Start(label));
    Message::Publish(RemoteDownloadMessage{download});
    co_return co_await EndsWell(download, timeout, cancel);
}

struct DownloadState : InterruptibleState {
    DownloadState(std::string label, double timeout) : label(std::move(label)), timeout(timeout) {}

    void PerformState(IStackStateMachine& machine) override {
        Start(running, [this, &machine](CancellationToken cancel) -> Task<> {
            bool isThere = false;
            try {
                isThere = co_await Fetch(label, timeout, cancel);
            } catch (const Cancelled&) {
                throw;
            } catch (...) {
                LogCurrentException("download");
            }
            if (isThere) machine.StateCompleted(*this);
            else
                Message::Publish(
                    NoInternetMessage{machine.shared_from_this(), {DownloadAddressablesState(label, timeout)}});
        });
    }
    std::string label;
    double timeout;
};

}  // namespace

StackState DownloadAddressablesState(std::string label, double timeout) {
    return std::make_shared<DownloadState>(std::move(label), timeout);
}

}  // namespace dawn
