#include "game/screens/store/TimeSkipScreens.h"

#include <algorithm>

#include "framework/core/MessageService.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/localization/Tokens.h"
#include "framework/localization/UnitWords.h"
#include "framework/ui/GiveWay.h"
#include "framework/ui/Screens.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/values/UIHelper.h"
#include "game/modules/Center.h"
#include "game/offers/OfferScreenIds.h"
#include "game/resources/ResourceScreenIds.h"
#include "game/screens/store/StoreScreen.h"
#include "game/survivors/Happiness.h"

namespace dawn {

static bool IsInEvent() { return ICenter::Current() && ICenter::Current()->EventId(); }
static int Gems() { return static_cast<int>(std::min(Data(Currency::Gems)->Amount()->AsFloat(), 1e9f)); }

void TimeSkipPanel::OnShow(TimeSkipType type) {
    const TimeSkipConfig& config = *ServicesRegistry::Get<TimeSkipController>()->GetConfig(type);
    picture.LoadImmediate(config.picture);
    title->SetText(config.Name());
    timer->SetText(TwoSectionsTime(TimeSpan::FromMinutes(config.minutesToSkipToDisplay), false));
    button->SetText(LocalizableText{"{price.gems}"}.Localize({Tokens::Amount(config.cost)}));
    button->Clicks().Subscribe(
        showing, [type] { UiManager::Get().ShowUiElement(Screens::TimeSkipPopup, type, {.force = true}); });
}
void TimeSkipPanel::Describe(Fields& fields) { FIELDS(picture, title, timer, button); }

void TimeSkipCollection::OnShow() {
    const auto* skips = ServicesRegistry::Get<TimeSkipController>();
    const bool isThere =
        skips && !IsInEvent() && (!ICenter::Current() || ICenter::Current()->Farthest().Index() >= minCenterIndex);
    Owner().SetActive(isThere);
    if (!isThere) return;
    std::vector<TimeSkipType> sold{TimeSkipType::TimeSkipSuperSmall, TimeSkipType::TimeSkip0, TimeSkipType::TimeSkip1,
                                   TimeSkipType::TimeSkip2};
    std::erase_if(sold, [skips](TimeSkipType type) { return !skips->GetConfig(type); });
    panels->ShowAll(sold);
}
void TimeSkipCollection::Describe(Fields& fields) { FIELDS(header, panels, minCenterIndex); }

void TimeSkipPopup::OnShow(TimeSkipType type) {
    const TimeSkipConfig* config = ServicesRegistry::Get<TimeSkipController>()->GetConfig(type);
    if (!config) return Hide();
    picture.LoadImmediate(config->iconSource);
    title->SetText(config->Name());
    description->SetText(config->Description());
    const int most = config->cost > 0 ? Gems() / config->cost : 0;
    moreGemsButton->Owner().SetActive(most < 1);
    ShowContents(*config, 1);
    quantity->Show(CountChoice{most, [this, config](int count) {
                                   ShowContents(*config, count);
                                   ShowPrice(*config, count);
                               }});
    if (const auto* mood = HappyController::Current())  // then all work faster or slower
        mood->HappyData().Changes().Subscribe(
            showing, [this, config] { ShowContents(*config, std::max(1, quantity->Count())); });
    if (most < 1) {
        buyButton->Hide(TransitionMode::Force);
        moreGemsButton->Clicks().Subscribe(showing, [this, cost = config->cost] {
            UiManager::Get().ShowUiElement(UiElementInfo::Of<NotEnoughGemsPopup>(), cost, {.force = true});
            Hide();
        });
    }
    const bool isInStore = UiManager::Get().IsShowing(Screens::Store);
    Message::Publish(TimeSkipAnalyticMessage("seen", config->minutesToSkip, isInStore ? "store" : "upgrade"));
}

void TimeSkipPopup::ShowContents(const TimeSkipConfig& config, int count) {
    RewardInfos infos;
    for (const auto& made : ServicesRegistry::Get<TimeSkipController>()->MadeIn(config.type, count))
        infos.push_back(std::make_shared<CurrencyRewardInfo>(made.type, made.amount.ToString()));
    contents->ShowAll(infos);
}

void TimeSkipPopup::ShowPrice(const TimeSkipConfig& config, int count) {
    auto give = [this, &config, count] {
        TimeSkipReward bought(config.type, count);
        bought.Claim();
        bought.OnAfterClaimed(&Owner());
        Hide();
    };
    const auto context = CurrencySpendContext::Store(AnalyticsName(ToCurrency(config.type)), count);
    buyButton->Show(
        PriceInfo(SingleCurrencyInstance(Currency::Gems, config.cost * count), give).WithSpendContext(context));
}

void TimeSkipPopup::Describe(Fields& fields) {
    FIELDS(title, picture, description, contents, quantity, buyButton, moreGemsButton);
}

void NotEnoughGemsPopup::OnShow(int required) {
    value->SetText(UIHelper::FormatColor(Data(Currency::Gems)->DisplayedValue(), Gems() >= required) + " / " +
                   std::to_string(required));
    storeButton->Clicks().Subscribe(showing, [] {
        CloseWindows(TransitionMode::OpenOrClose);
        UiManager::Get().ShowUiElement(Screens::Store, StoreTab::Gems,
                                       {.force = true, .persistent = true, .priority = UiPriorities::Highest});
    });
}
void NotEnoughGemsPopup::Describe(Fields& fields) { FIELDS(value, storeButton); }

void RegisterTimeSkipScreens(Types& types) {
    types.Add<NotEnoughGemsPopup>();
    AddStoreSection<TimeSkipCollection>(types, StoreTab::TimeSkip);
    AddScreen<TimeSkipPopup>(types, Screens::TimeSkipPopup);
}

}  // namespace dawn
