#include "framework/audio/AudioService.h"
#include "framework/ui/testing/ScreenTest.h"
#include "game/resources/CurrencyStatuses.h"
#include "game/resources/ResourceScreenIds.h"
#include "game/ui/AdsButton.h"
#include "game/ui/PriceButton.h"
#include "game/ui/UiSounds.h"

namespace dawn {

// Only holds the buttons; each test shows on them what it sells.
class ShopPopup : public UIElement<> {
public:
    int opened = 0;
    Handle<PriceButton> buyButton;
    Handle<StickyPriceButton> trainButton;
    Handle<AdsButton> adsButton, otherAdsButton;
    void Describe(Fields& fields) override { FIELDS(buyButton, trainButton, adsButton, otherAdsButton); }

protected:
    void OnShow() override {}
};

// Shows no video by itself: the test says what becomes of it.
class TestAds : public IAdsController, public IRewardedAdsProvider {
public:
    Property<bool> noAds{false}, ready{true};
    // The handler of the video that runs now. It stays here after the video has ended, unless a
    // test takes it out.
    std::shared_ptr<IRewardedAdHandler> running;

    const Property<bool>& NoAdsStatus() const override { return noAds; }
    const Property<bool>& RewardedVideoReady() const override { return ready; }
    void OnAdViewed(IRewardedAdHandler&) override {}
    bool IsRewardedVideoAvailable() const override { return ready; }
    void ShowRewardedVideo(std::shared_ptr<IRewardedAdHandler> handler) override { running = std::move(handler); }
    bool TryStartAdsOrGrantReward(std::shared_ptr<IRewardedAdHandler> handler) override {
        // Players without ads get the reward inside this very call, and `running` stays as it was.
        if (noAds || handler->ForceNoAds()) handler->OnSuccess();
        else ShowRewardedVideo(std::move(handler));
        return true;
    }
};

class ButtonsTest : public ScreenTest {
protected:
    ButtonsTest() {
        AddScreen<ShopPopup>(Types::Get(), Screens::Store);
        CurrencyProvider::Get().Register(life, account);
        // The same object answers for both interfaces, so one flag changes what the button shows
        // and what the provider does.
        ServicesRegistry::Register<IAdsController>(life, ads);
        ServicesRegistry::Register<IRewardedAdsProvider>(life, ads);
        Open(Screens::Store);
        shop = ui.GetActiveUiElement<ShopPopup>();
    }
    BigNumber Gems() { return Data(Currency::Gems)->Amount(); }
    static SingleCurrencyInstance Price(int gems) { return {Currency::Gems, gems}; }

    // Counts the calls, so a reward given twice shows up as clearly as a lost one.
    struct Reward : IRewardedAdHandler {
        dawn::AdSource AdSource() const override { return AdSource::FreeChest; }
        void OnSuccess() override { ++given; }
        void OnFail() override { ++failed; }
        int given = 0, failed = 0;
    };
    std::shared_ptr<Reward> reward = std::make_shared<Reward>();

    GlobalCurrencyStatus account;
    TestAds ads;
    ShopPopup* shop = nullptr;
};

// A sale is refused only when nothing at all would arrive. The cap is 50 and the sale brings 40:
// with 0 stored everything fits, with 20 stored 30 still fit and the full price is paid, and with
// 50 stored the tap costs nothing.
TEST_F(ButtonsTest, NothingIsPaidForNothing) {
    Data(Currency::Gems)->Add(100);
    Data(Currency::RaidBeer)->SetCapGetter([] { return 50; });
    struct {
        int stored, paid;
        const char* said;
    } const cases[] = {
        {0, 10, ""}, {20, 10, "There is only room for 30"}, {50, 0, "It's full. There is no room for more"}};
    for (const auto& each : cases) {
        const SingleCurrencyInstance beer(Currency::RaidBeer, 40);
        // Takes away as much as the cap allows, so each case starts from an empty store.
        Data(Currency::RaidBeer)->Spend(50, {});
        Data(Currency::RaidBeer)->Add(each.stored);
        EXPECT_EQ(beer.Brings().Why(), each.said);
        const BigNumber before = Gems();
        // The sale itself gives no beer, so only the gems tell whether it went through.
        shop->buyButton->Show(PriceInfo(Price(10), [] {}).WithGain([=] { return beer.Brings(); }));
        Tap("buyButton");
        EXPECT_EQ(before - Gems(), each.paid) << each.stored;
    }
}

TEST_F(ButtonsTest, APriceIsPaidOnceATap) {
    Data(Currency::Gems)->Add(100);
    int bought = 0;
    // Selling again from inside the click is what most screens do.
    Callback<void()> sell;
    // The new Show() replaces the button's PriceInfo while Tap() is still working on the old one.
    sell = [&] {
        shop->buyButton->Show(PriceInfo(Price(40), [&] {
            ++bought;
            sell();
        }));
    };
    sell();
    // 100 gems pay for two taps at 40. The third finds 20 gems and a button that is off.
    for (int i = 0; i < 3; ++i) Tap("buyButton");
    EXPECT_EQ(bought, 2);
    EXPECT_EQ(Gems(), 20);
    EXPECT_FALSE(shop->buyButton->button->IsInteractable());

    int required = 0;
    Message::Receive<MostRequiredCurrencyMessage>().Subscribe(life, [&] { ++required; });
    sell();
    // Showing a price that is too high is not yet news; only a later change is.
    EXPECT_EQ(required, 0);
    // 25 gems are still too few for 40 and publish the message. The next 50 make 75, which is
    // enough, so the count stays at one.
    Data(Currency::Gems)->Add(5);
    Data(Currency::Gems)->Add(50);
    EXPECT_EQ(required, 1);
    EXPECT_TRUE(shop->buyButton->button->IsInteractable());
    // Blocking wins over having enough: the price could be paid here, yet the tap buys nothing.
    shop->buyButton->SetBlocked(true);
    Tap("buyButton");
    EXPECT_EQ(bought, 2);
    sell = {};
}

// Sells just what a test puts into `sold`. Changing that list tells nobody; the test has to emit
// `changed` as well.
struct SmallStore : IMiniInventory {
    std::vector<Currency> sold;
    Subject<Unit> changed;
    bool CanShowMiniInventory(Currency currency) const override { return std::ranges::count(sold, currency) > 0; }
    Stream<Unit> OnGoodsChanged() const override { return changed.Stream(); }
};

// The player owns neither part of the price at first, so scrolls are the first missing part and
// wheels the last. WithHelp() must allow a tap only if the store sells the chosen part, yet the
// message always names the first missing one.
TEST_F(ButtonsTest, WhatCannotBePaidLeadsToTheSmallStoreWhereThatSellsIt) {
    constexpr Currency Scrolls = Currency::CardLevelResource, Wheels = Currency::CardStarLevelResource;
    using Part = PriceInfo::Part;
    SmallStore store;
    ServicesRegistry::Register<IMiniInventory>(life, store);
    std::optional<Currency> asked;
    Message::Receive<NotEnoughResourceMessage>().Subscribe(life,
                                                           [&](const auto& missing) { asked = missing.currency; });
    int bought = 0;
    const auto show = [&](Part part) {
        CurrencyInstance price(Scrolls, 10);
        price.Append(std::make_shared<SingleCurrencyInstance>(Wheels, 5));
        shop->buyButton->Show(PriceInfo(price, [&] { ++bought; }, PaidByController).WithHelp(part));
    };
    // Selling wheels helps for Part::Last, and scrolls are then asked for; selling scrolls
    // doesn't. For Part::FirstMissing it is the other way round.
    const struct {
        Currency sold;
        Part part;
        std::optional<Currency> asked;
    } all[] = {{Wheels, Part::Last, Scrolls},
               {Scrolls, Part::Last, {}},
               {Wheels, Part::FirstMissing, {}},
               {Scrolls, Part::FirstMissing, Scrolls}};
    for (const auto& each : all) {
        // Shown while the store is empty, so the button starts off and has to hear of the new
        // goods to come on.
        store.sold = {};
        show(each.part);
        EXPECT_FALSE(shop->buyButton->button->IsInteractable());
        store.sold = {each.sold};
        store.changed.Emit();
        // Cleared before the tap, or the answer of the case before could pass for this one.
        asked = {};
        Tap("buyButton");
        EXPECT_EQ(asked, each.asked) << NameOf(each.sold);
    }
    // The last case is still shown: it wants the first missing part sold, and the store has only
    // scrolls. With 10 scrolls owned, that part is now wheels.
    Data(Scrolls)->Add(10);
    EXPECT_FALSE(shop->buyButton->button->IsInteractable()) << "wheels are missing now, and nobody sells them";
    Data(Wheels)->Add(5);
    EXPECT_EQ(bought, 0) << "nothing buys itself";
    Tap("buyButton");
    EXPECT_EQ(bought, 1);
    EXPECT_EQ(Data(Wheels)->Amount(), BigNumber(5)) << "the caller pays";
}

// A held button must stop when the money runs out, without leading the player away. Only a new
// press may do that, and only once.
TEST_F(ButtonsTest, AHeldButtonBuysFasterAndFaster) {
    Data(Currency::Gems)->Add(7);
    int bought = 0, led = 0;
    PriceInfo info(Price(1), [&] { ++bought; });
    shop->trainButton->Show(info.WithNotEnoughAction([&] { ++led; }));
    // Lets the layout settle before the button's centre is turned into a pixel.
    Pass();
    const Vector2 pixel = Screen::Get().ToPixel(Find("trainButton")->MakeRect().WorldRect().Center());
    Input::Get().PointerDown(pixel);
    Pass(1.0);
    // Four purchases in the first second, then the last three of the 7 gems within the next three.
    EXPECT_EQ(bought, 4);
    Pass(3);
    EXPECT_EQ(bought, 7);
    // The seventh purchase finds that the next can't be paid and marks the press as vain, so later
    // repeats of it are dropped.
    EXPECT_EQ(led, 0) << "it stops by itself";
    Input::Get().PointerUp(pixel);
    // The button has to leave its pressed state here, which clears that mark.
    Pass();
    Input::Get().PointerDown(pixel);
    // The button is still on, as it has an action for too little money. The first tap of this
    // press runs it and marks the press as vain again.
    Pass(3);
    EXPECT_EQ(led, 1) << "once, however long it is held";
    Input::Get().PointerUp(pixel);
}

// A slow frame may hear of both at once, and a hand doesn't see between them that the price has changed.
TEST_F(ButtonsTest, TwoQuickTapsBuyTwiceOnlyWhereOneBuysOnAndOn) {
    Data(Currency::Gems)->Add(100);
    for (PriceButton* button : std::initializer_list<PriceButton*>{shop->buyButton.Get(), shop->trainButton.Get()}) {
        int bought = 0;
        Callback<void()> sell;
        sell = [&] {
            button->Show(PriceInfo(Price(1), [&] {
                ++bought;
                sell();
            }));
        };
        sell();
        Pass();
        // No time passes between the two taps, so both wait for the same frame. The first sale
        // shows the button anew before the second is handled.
        TapOn(button->Owner().Name());
        TapOn(button->Owner().Name());
        Pass();
        const int expected = button == shop->trainButton.Get() ? 2 : 1;
        EXPECT_EQ(bought, expected) << button->Owner().Name();
        // This sale doesn't show itself again, so the double-click is judged without a new Show()
        // in between.
        button->Show(PriceInfo(Price(1), [&] { ++bought; }));
        bought = 0;
        Pass();
        DoubleClick(button->Owner().Name());
        EXPECT_EQ(bought, expected) << button->Owner().Name() << ", by a hand";
        // Ends the showing before `sell` and `bought`, which its callbacks refer to, go out of
        // scope.
        button->Hide();
        sell = {};
    }
}

// A video that was watched to its end gives its reward exactly once, whatever becomes of the
// button. The four parts are a claim by a tap, a claim by closing, a video that ends after the
// closing, and a button that is shown with something else.
TEST_F(ButtonsTest, AWatchedVideoIsNeverLost) {
    shop->adsButton->Show(reward);
    Tap("adsButton");
    // An assertion and not an expectation, since the next line uses the handler.
    ASSERT_TRUE(ads.running);
    ads.running->OnSuccess();
    EXPECT_EQ(reward->given, 0) << "the player claims it";
    Tap("adsButton");
    // A second tap must not claim the same video again.
    Tap("adsButton");
    EXPECT_EQ(reward->given, 1);

    shop->adsButton->Show(reward);
    Tap("adsButton");
    ads.running->OnSuccess();
    // The video has ended but nobody has tapped, so the hiding itself has to hand the reward over.
    ui.HideAllElements();
    EXPECT_EQ(reward->given, 2) << "closing claims it";

    // `shop` is used on after each reopening, so the test counts on the screen object being kept
    // while it is hidden.
    Open(Screens::Store);
    shop->adsButton->Show(reward);
    Tap("adsButton");
    ui.HideAllElements();
    // Closing during the video gives nothing yet, as it may still fail.
    EXPECT_EQ(reward->given, 2);
    ads.running->OnSuccess();
    // The provider may report success twice, and the second report must not count.
    ads.running->OnSuccess();
    EXPECT_EQ(reward->given, 3) << "the video ended after the screen was closed";

    Open(Screens::Store);
    shop->adsButton->Show(reward);
    Tap("adsButton");
    ads.running->OnSuccess();
    const auto other = std::make_shared<Reward>();
    // Showing another reward settles the first one. The other was never watched, so closing
    // afterwards gives nothing for it.
    shop->adsButton->Show(other);
    EXPECT_EQ(reward->given, 4) << "the button stands for something else now";
    ui.HideAllElements();
    EXPECT_EQ(reward->given, 4);
    EXPECT_EQ(other->given, 0);
}

// The shop was opened by the fixture before anything listened, so silence is expected until the
// click.
TEST_F(ButtonsTest, ButtonsAndScreensAreHeard) {
    RegisterAudio(Types::Get());
    RegisterAudioService(Types::Get());
    Assets::Get().AddFolder("content/audio");
    // The audio service is set up first, because the sounds of the second step play through it.
    SequenceSSM::CreateAndRun({AudioService::InitAudioService(), InitUiSounds()});
    Pass(5);
    auto isSomethingHeard = [] {
        const auto sources = World::Get().Find<AudioService>()->Owner().GetAll<AudioSource>();
        return std::ranges::any_of(sources, [](AudioSource* source) { return source->IsPlaying() && !source->clip; });
    };
    EXPECT_FALSE(isSomethingHeard());
    shop->buyButton->Show(PriceInfo(Price(0), [] {}));
    shop->buyButton->button->Click();
    // A very short step, so that the click can still be heard when it is asked for.
    host.Pass(0.02);
    EXPECT_TRUE(isSomethingHeard());
}

TEST_F(ButtonsTest, PlayersWithoutAdsGetTheirRewardAtOnce) {
    shop->adsButton->Show(reward);
    // Changed after the button was shown, so the answer at the time of the tap has to count.
    ads.noAds = true;
    Tap("adsButton");
    // The reward came with the first tap, and a second tap must not repeat it.
    Tap("adsButton");
    EXPECT_EQ(reward->given, 1);

    ads.noAds = false;
    ads.ready = false;
    shop->adsButton->Show(reward);
    Tap("adsButton");
    EXPECT_FALSE(ads.running) << "no video is ready";
    ads.ready = true;
    Tap("adsButton");
    // A failed video gives nothing, but leaves the button able to start the next one.
    ads.running->OnFail();
    EXPECT_EQ(reward->failed, 1);
    Tap("adsButton");
    ads.running->OnSuccess();
    // The second video has ended, and this tap claims it: one reward from before and this one make
    // two.
    Tap("adsButton");
    EXPECT_EQ(reward->given, 2) << "another video can be watched";
}

// Two buttons offer the same chest through handlers of their own. Once the video of the first has
// ended, a tap on the second must neither start a video nor open the chest again.
TEST_F(ButtonsTest, WhatOneVideoBuysIsHadOnceHoweverManyButtonsOfferIt) {
    struct Chest : IRewardedAdHandler {
        explicit Chest(ShopPopup& shop) : shop(shop) {}
        dawn::AdSource AdSource() const override { return AdSource::FreeChest; }
        void OnSuccess() override {
            ++shop.opened;
            // Hiding a button claims what its video has earned, so this runs into the buttons
            // while one of them may be giving its reward. The count shows whether that opens the
            // chest twice.
            shop.adsButton->Hide();
            shop.otherAdsButton->Hide();
        }
        ShopPopup& shop;
    };
    for (const bool needsNoVideo : {false, true}) {
        shop->opened = 0;
        shop->adsButton->Show(std::make_shared<Chest>(*shop));
        shop->otherAdsButton->Show(std::make_shared<Chest>(*shop));
        Tap("adsButton");
        // Taking the handler out leaves `running` empty, so any handler found there later belongs
        // to a new video.
        std::exchange(ads.running, nullptr)->OnSuccess();
        // Set only after the first video, so the second round differs just in what the other
        // button could do: give its reward at once without a video.
        ads.noAds = needsNoVideo;
        Tap("otherAdsButton");
        EXPECT_FALSE(ads.running) << "it is there already";
        EXPECT_EQ(shop->opened, 1);
    }
}

}  // namespace dawn
