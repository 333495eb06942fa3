/*
 * Lets the store replace the program before the game loads, and reports to the social network that
 * the player is here. UpdateState asks the store for information, starts an update if there is
 * one, and completes its step unless the update went through. Each stage is published as an
 * InAppUpdateMessage. ActivateSocial works apart from that sequence and reports again whenever the
 * program comes to the front.
 */
#include "game/app/StoreSteps.h"

#include "engine/base/Log.h"
#include "engine/frame/Application.h"
#include "engine/services/Attribution.h"
#include "engine/services/Outside.h"
#include "engine/services/StoreServices.h"
#include "framework/core/MessageService.h"

namespace dawn {

namespace {

void Tell(const char* flow, std::string status) { Message::Publish(InAppUpdateMessage(flow, std::move(status))); }

struct UpdateState : InstantState {
    void Enter(IStackStateMachine& machine) override {
        Start(running, [this, &machine](CancellationToken) -> Task<> {
            bool isReplaced = false;
            // An exception counts as no update: it is logged, isReplaced stays false and the step
            // is completed.
            try {
                isReplaced = co_await IsReplaced();
            } catch (...) {
                LogCurrentException("update");
            }
            if (!isReplaced) machine.StateCompleted(*this);
        });
    }

    // Whether the store replaces this version. Then it ends the program, and nothing goes on here.
    static Task<bool> IsReplaced() {
        IStoreUpdate& store = Outside::Get().update;
        const auto asking = store.GetInfo();
        // The store may give no task at all, which is told apart from an error by "is_null".
        if (!asking) {
            Tell("get_update_info", "is_null");
            co_return false;
        }
        // After LongestWait seconds without an answer the game goes on, and no status is published
        // for that.
        const std::optional<StoreUpdateInfo> info = co_await WithinSeconds(*asking, LongestWait);
        if (!info) co_return false;
        Tell("get_update_info", NameOf(info->error));
        if (info->error != UpdateError::NoError || !info->isUpdateAvailable) co_return false;

        Tell("update_request", "UpdateStarted");
        const auto starting = store.Start();
        if (!starting) {
            Tell("update_request", "is_null");
            co_return false;
        }
        // This wait has no limit, unlike the one for the information. The sequence stands still
        // until the store answers.
        const UpdateError error = co_await *starting;
        Tell("update_request", NameOf(error));
        co_return error == UpdateError::NoError;
    }
};

Task<> InitOrActivate() {
    ISocial& social = Outside::Get().social;
    if (!social.IsInitialized()) (void)co_await social.Initialize();
    // Asked again, since Initialize may have failed. Then nothing is reported, and the next return
    // to the front tries once more.
    if (social.IsInitialized()) social.ReportActivation();
}

}  // namespace

StackState InAppUpdateState() { return std::make_shared<UpdateState>(); }

void ActivateSocial() {
    (void)InitOrActivate();
    // The subscription has no end, so this is meant to be called once; a second call would double
    // each report.
    Application::Get().FocusChanges().Subscribe(Lifetime::Forever(), [](bool isInFront) {
        if (isInFront) (void)InitOrActivate();
    });
}

}  // namespace dawn
