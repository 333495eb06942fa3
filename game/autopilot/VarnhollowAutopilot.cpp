/*
 * Ties the automatic player to the loading and unloading of game modes, and closes screens that
 * would hold it up. Two lifetimes are used: `started` carries the service registration and the
 * mode subscriptions from Start to Stop, while `inCity` carries what belongs to one loaded center.
 * A mode that loads while a center exists begins processing, and the start of an unload ends it.
 * So Start has to come before the load, or its message is missed.
 */
#include "game/autopilot/VarnhollowAutopilot.h"

#include "framework/core/MessageService.h"
#include "framework/time/TimeSystem.h"
#include "framework/ui/UiManager.h"
#include "game/analytics/AnalyticsMessages.h"
#include "game/analytics/ReportMessages.h"
#include "game/cards/interface/HeroScreenIds.h"
#include "game/chests/ChestScreenIds.h"
#include "game/city/CityScreenIds.h"
#include "game/events/EventScreenIds.h"
#include "game/modes/BattleScreenIds.h"
#include "game/modes/GameMode.h"
#include "game/modules/Center.h"
#include "game/offers/OfferScreenIds.h"
#include "game/rating/RatingScreenIds.h"
#include "game/screens/city/WelcomeBackScreen.h"
#include "game/seasons/SeasonScreenIds.h"

namespace dawn {

namespace {

// Lines of the game report, which tell who has played from there on.
struct AutopilotMessage : IAnalyticsMessage, IGameReportMessage {
    AutopilotMessage(const char* id, const IAutopilotConfig& config) : id(id), name(config.Name()) {}
    std::string ReportId() const override { return id; }
    std::string ReportContext() const override { return name; }
    const std::string id, name;
};

}  // namespace

void VarnhollowAutopilot::Start() {
    started.Renew();
    ServicesRegistry::Register<IAutoPilot>(started, *this);
    Message::Receive<LoadGameModeMessage>().Subscribe(started, [this] {
        // A mode that loads without a current center leaves the player idle.
        if (ICenter::Current()) StartProcessing();
    });
    Message::Receive<GameModeUnloadStarted>().Subscribe(started, [this] { StopProcessing(); });
    Message::Publish(AutopilotMessage("autopilot_start", config));
}

void VarnhollowAutopilot::Stop() {
    StopProcessing();
    // Published before `started` ends, so the autopilot is still registered while the message goes
    // out.
    Message::Publish(AutopilotMessage("autopilot_stop", config));
    started.End();
}

void VarnhollowAutopilot::SetTimeScale(float scale) { TimeScale::SetTimeScale(scale); }

void VarnhollowAutopilot::StartProcessing() {
    AutopilotPlayer::StartProcessing();
    // Has to precede the subscriptions below, which hang on it. The end of the center stops only
    // the base player, so `inCity` lasts until StopProcessing.
    inCity.Renew();
    HandleRedundantScreens();
    // Screens go on to be closed until the truck is gone.
    Message::Receive<CenterCompletedMessage>().Subscribe(inCity, [this] { AutopilotPlayer::StopProcessing(); });
}

void VarnhollowAutopilot::StopProcessing() {
    AutopilotPlayer::StopProcessing();
    inCity.End();
}

// Closes screens that would wait for a tap, shortly after they have opened.
void VarnhollowAutopilot::HandleRedundantScreens() {
    UiManager::Get().OnAfterShow().Subscribe(inCity, [this](const Handle<UIElementBase>& shown) {
        Frame::Get().AfterFrames(inCity, 10, [this, shown] {
            // Within those ten frames the screen may have been hidden or destroyed, so both are
            // checked again.
            if (shown && shown->IsShowing()) Dismiss(*shown);
        });
    });
}

void VarnhollowAutopilot::Dismiss(UIElementBase& element) {
    // This screen is left through its own Continue instead of Hide, so it is sorted out before the
    // switch.
    if (auto* welcome = dynamic_cast<WelcomeBackScreen*>(&element)) return welcome->Continue();
    switch (element.Type()) {
        case Screens::Rate:
        case Screens::CenterCompleted:
        case Screens::NewHeroStatePanel:
        case Screens::BattleMapScreen:
        case Screens::EventX2OfferPopup:
        case Screens::OfferCarousel:
        case Screens::ChestOpenScreen:
        case Screens::InAppOfferPopup:
        case Screens::StashVirodaPopup:
        case Screens::SeasonChainPopup:
        case Screens::ChainOfOffersPopup: return element.Hide(TransitionMode::OpenOrClose);
        // A type that is not listed stays open.
        default: break;
    }
}

}  // namespace dawn
