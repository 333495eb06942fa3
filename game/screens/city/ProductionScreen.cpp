/*
 * Fills the production screen, which has two tabs, and rates how long supplies last. The review
 * tab lists basic supplies or event resources, then what is produced, and when work goes on after
 * a rest. The chain tab gathers from the work modules what is made of what, lays the resources out
 * as cards in rows and draws lines between them, with moving drops on the open ones. FindWays
 * gives the connections, ShowAll makes the cards, and only then can Draw place them.
 * GetSupplyStatus stands apart from the tabs and feeds the basic panels.
 */
#include "game/screens/city/ProductionScreen.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <set>
#include <tuple>

#include "engine/canvas/Widgets.h"
#include "engine/frame/Timing.h"
#include "engine/motion/Tween.h"
#include "framework/localization/Tokens.h"
#include "framework/localization/UnitWords.h"
#include "framework/ui/values/UIHelper.h"
#include "game/modules/CanteenModule.h"
#include "game/modules/MainModule.h"
#include "game/modules/Places.h"
#include "game/modules/Production.h"
#include "game/modules/ProductionModule.h"
#include "game/modules/WorkModule.h"
#include "game/resources/FakeProduction.h"
#include "game/survivors/Schedule.h"

namespace dawn {

// ---- how long supplies last ----

static SupplyStatus Rate(BigNumber stock, BigNumber enoughForNow, BigNumber enoughForLong) {
    // Both limits belong to the better side: with limits of 10 and 20, a stock of 10 is Few and
    // one of 20 is Enough.
    if (stock < enoughForNow) return SupplyStatus::NotEnough;
    return stock < enoughForLong ? SupplyStatus::Few : SupplyStatus::Enough;
}

static BigNumber Stock(const SingleCurrencyInstance& one) { return Data(one.type)->Amount(); }

// Whether there is enough of all that the module uses up, for once and twice as many cycles as there are people.
static SupplyStatus RateInputs(const WorkModuleController& module, int people) {
    SupplyStatus worst = SupplyStatus::Enough;
    for (const SingleCurrencyInstance& input : module.ConsumptionProvider().ConsumptionResources(1)) {
        if (input.amount == 0) break;
        // std::max keeps the worse one only as long as the values of SupplyStatus rise from Enough
        // through Few to NotEnough. For 10 people and an input of 3, less than 30 is NotEnough and
        // less than 60 is Few.
        worst = std::max(worst, Rate(Stock(input), input.amount * people, input.amount * people * 2));
    }
    return worst;
}

// The order of the casts matters. A canteen is a work module as well, so it has to be caught first
// to be rated by its dinners and not by its inputs. Without people or a module, or for a module of
// another kind, the answer is Enough.
SupplyStatus GetSupplyStatus(ModuleController* module) {
    const ISurvivors* survivors = ICenter::Current()->Survivors();
    const int people = survivors ? survivors->Count() : 0;
    if (people == 0 || !module) return SupplyStatus::Enough;
    if (auto* canteen = dynamic_cast<CanteenModuleController*>(module)) {
        // Each dinner counts twice. For 10 people, 4 dinners are NotEnough, 5 are Few and 10 are
        // Enough.
        return Rate(canteen->DinnersReady() * 2, people, people * 2);
    }
    if (auto* generator = dynamic_cast<MainModuleController*>(module)) {
        const BigNumber used = generator->ResourceConsumption();
        if (used == 0) return SupplyStatus::Enough;
        return Rate(Stock({generator->ConsumedCurrency(), used}), used * 12, used * 24);
    }
    auto* work = dynamic_cast<WorkModuleController*>(module);
    if (!work) return SupplyStatus::Enough;
    const SupplyStatus own = RateInputs(*work, people);
    if (!dynamic_cast<FoodProductionModuleController*>(module)) return own;
    // A garden is there to fill the pots.
    const auto* canteen =
        dynamic_cast<CanteenModuleController*>(ICenter::Current()->FindModule(Places::Module_Canteen));
    // A garden shows the worse of its own inputs and the canteen's, but a canteen that isn't built
    // has no say.
    return canteen && canteen->IsBuilt() ? std::max(own, RateInputs(*canteen, people)) : own;
}

void BasicResourceInfoPanel::OnShow(ModuleController& module) {
    const IResourceSkin& skin = module.ResourceSkin();
    resourceIcon.LoadImmediate(skin.Icon());
    nameText->SetText(module.Name());
    bubbleInvoker->Show(ResourceBubble(&skin));
    // Rated once per showing; nothing here subscribes to later changes of the stock.
    const SupplyStatus status = GetSupplyStatus(&module);
    statusIcon.LoadImmediate({{.guid = status == SupplyStatus::Enough ? "✅"
                                       : status == SupplyStatus::Few  ? "⚠️"
                                                                      : "⛔"}});
    // The name of the status is part of the text's key, so renaming a status means renaming its
    // text too.
    statusText->SetText(LocalizableText{"{production." + NameOf(status) + "}"}.Localize());
    statusText->color = Color::Hex(status == SupplyStatus::Enough ? 0xB9FF72
                                   : status == SupplyStatus::Few  ? 0xFFD36B
                                                                  : 0xF8603D);
}

void BasicResourceInfoPanel::Describe(Fields& fields) {
    FIELDS(resourceIcon, nameText, statusIcon, statusText, bubbleInvoker);
}

void EventResourceInfoPanel::OnShow(Currency currency) {
    const IResourceSkin* skin = ProductionOrResourceSkin(currency);
    resourceIcon.LoadImmediate(Icon(currency));
    nameText->SetText(skin ? skin->Name() : "");
    bubbleInvoker->Show(ResourceBubble(skin));
    const BigNumber income = Income(currency).income * 60;
    incomeText->SetText(UIHelper::WithSign("+", income.ToString()) + UnitWords::Current().perMinute);
}

void EventResourceInfoPanel::Describe(Fields& fields) { FIELDS(resourceIcon, nameText, incomeText, bubbleInvoker); }

// ---- what comes and goes ----

void ProductionResourcePanel::OnShow(Currency currency) {
    // A currency without a production resource switches the whole panel off. ProductionNodePanel
    // calls this only for unlocked resources, so its locked cards stay visible.
    const ProductionResource* resource = ProductionController::Current()->TryGetResource(currency);
    if (!resource) return Owner().SetActive(false);
    icon.LoadImmediate(resource->Icon());
    nameText->SetText(resource->Name());
    BubbleData about = ResourceBubble(resource);
    if (const float most = Fake(currency).fakeIncome * 60; most > 0)
        about.message +=
            "\n" + LocalizableText{"{production.most}"}.Localize({Tokens::Amount(BigNumber(most).ToString())});
    bubbleInvoker->Show(about);
    // StartWith makes this run once right away, so the texts are filled before the first change.
    resource->OnChanged().StartWith({}).Subscribe(showing, [this, resource] {
        currentText->SetText(resource->DisplayedCurrentValue());
        productionText->SetText(UIHelper::WithSign("+", resource->Production().ToString(), ""));
        consumptionText->SetText(UIHelper::WithSign("-", resource->Consumption().ToString(), ""));
    });
}

void ProductionResourcePanel::Describe(Fields& fields) {
    FIELDS(icon, nameText, currentText, productionText, consumptionText, bubbleInvoker);
}

void ProductionReviewTab::OnShow() {
    const bool isEvent = ICenter::Current()->EventId().has_value();
    heat->Show();
    eventResources->ShowAll(isEvent ? std::vector{Currency::EventCash, Currency::EventLevelResource}
                                    : std::vector<Currency>());
    // The order here is that of the panels in basicResources, which therefore needs at least three
    // entries, as Describe demands.
    constexpr RefContext basic[] = {Places::Module_Food, Places::Module_Canteen, Places::Module_Main};
    for (size_t i = 0; i < std::size(basic); ++i) {
        ModuleController* module = ICenter::Current()->FindModule(basic[i]);
        if (!isEvent && module && module->IsBuilt()) basicResources[i]->Show(module);
        else basicResources[i]->Hide(TransitionMode::Force);
    }
    std::vector<Currency> made;
    for (const ProductionResource* resource : ProductionController::Current()->GetAvailableResources()) {
        if (IsCenterResource(resource->Currency())) made.push_back(resource->Currency());
    }
    layout->ShowAll(made);
    emptyState->Owner().SetActive(made.empty());
    const auto* schedule = ScheduleController::Current();
    // Hidden before the early return, so that no text from an earlier showing is left during an
    // event or without a schedule.
    restText->Owner().SetActive(false);
    if (!schedule || isEvent) return;
    schedule->ActivePhase().Subscribe(showing, [this, schedule](const ScheduleSettings::PhaseInfo* now) {
        const auto& phases = schedule->Phases();
        const bool isResting = now && now->phaseType != PhaseType::Work;
        restText->Owner().SetActive(isResting);
        if (!isResting) return;
        // Turns the pointer into a position in the list, which works because `now` points at an
        // entry of that same list.
        auto next = phases.begin() + (now - phases.data());
        // Walks on to the next work phase and wraps around at the end: of three phases with work
        // first, a rest in the second leads past the third back to the first. The count ends the
        // walk if there is no work phase at all.
        for (size_t i = 0; i < phases.size() && next->phaseType != PhaseType::Work; ++i) {
            if (++next == phases.end()) next = phases.begin();
        }
        restText->SetText(LocalizableText{"{production.rest}"}.Localize(
            {Tokens::Time(Format("{0:00}:{1:00}", next->startTime.hours, next->startTime.minutes))}));
    });
}

void ProductionReviewTab::Describe(Fields& fields) {
    FIELDS(heat);
    FIELDS(eventResources);
    FIELD(basicResources, AtLeast(3));
    FIELDS(restText, layout, emptyState);
}

// ---- what is made of what ----

void ProductionNodePanel::OnShow(Currency currency) {
    const ProductionResource* resource = ProductionController::Current()->TryGetResource(currency);
    const bool isUnlocked = resource && resource->IsUnlocked();
    skin->ActivateSkin(isUnlocked ? 0 : 1);
    // The base class fills an unlocked card and keeps it up to date. A locked one gets its icon
    // and name below, and dashes for the numbers.
    if (isUnlocked) return ProductionResourcePanel::OnShow(currency);
    icon.LoadImmediate(Icon(currency));
    nameText->SetText(resource ? resource->Name() : "");
    bubbleInvoker->Show(ResourceBubble(ProductionOrResourceSkin(currency)));
    for (const auto& text : {currentText, productionText, consumptionText}) text->SetText("—");
}

void ProductionNodePanel::Describe(Fields& fields) {
    ProductionResourcePanel::Describe(fields);
    FIELDS(skin);
}

// Finds the ways from each resource to all that is made from it.
std::vector<ProductionChainTab::Way> ProductionChainTab::FindWays() {
    std::vector<Way> ways;
    for (ModuleController* module : ICenter::Current()->Modules()) {
        auto* work = dynamic_cast<WorkModuleController*>(module);
        if (!work) continue;
        for (const Currency made : work->ProductionProvider().ResourcesProduced()) {
            if (!ProductionController::Current()->TryGetResource(made)) continue;  // such as dinners
            const auto used = work->ConsumptionProvider().ResourcesConsumed();
            for (const Currency one : used) ways.push_back({one, made, module->IsBuilt()});
            // What is made from nothing gets a way to itself. It draws no line, but it brings the
            // resource into the list and so gives it a card.
            if (used.empty()) ways.push_back({made, made, module->IsBuilt()});
        }
    }
    return ways;
}

void ProductionChainTab::OnShow() {
    const ICenter& center = *ICenter::Current();
    // In the first city there is nothing to it before a second resource comes.
    const ModuleController* second = center.FindModule(Places::Module_Resource_2);
    const bool isLocked = !center.EventId() && center.Index() == 0 && second && !second->IsBuilt();
    emptyState->Owner().SetActive(isLocked);
    // When locked, the empty lists still go through ShowAll and Draw, so cards and lines of an
    // earlier showing are cleared away.
    const std::vector<Way> ways = isLocked ? std::vector<Way>() : FindWays();
    std::vector<Currency> resources;
    for (const Way& way : ways) {
        for (const Currency one : {way.from, way.to}) {
            // Keeps each resource once, in the order of its first appearance. Draw relies on this
            // order to match cards with resources.
            if (std::ranges::find(resources, one) == resources.end()) resources.push_back(one);
        }
    }
    nodes->ShowAll(resources);
    Draw(resources, ways);
}

// Takes the ways by value, because it sorts them for drawing.
void ProductionChainTab::Draw(const std::vector<Currency>& resources, std::vector<Way> ways) {
    for (const auto& line : lines) Destroy(line.Get());
    lines.clear();
    // Each stands below all that it is made from.
    std::map<Currency, size_t> rows;
    // Pushes each product below its lowest ingredient, again and again until long chains have
    // settled. With ways A to B, B to C and A to C, the rows are 0, 1 and 2, as the lower bound
    // keeps C from moving up again. The upper bound stops resources that are made from each other
    // from sinking forever.
    for (size_t round = 0; round < resources.size(); ++round) {
        for (const Way& way : ways) {
            if (way.from != way.to) rows[way.to] = std::clamp(rows[way.from] + 1, rows[way.to], resources.size() - 1);
        }
    }
    std::map<size_t, int> inRow;
    for (const Currency one : resources) ++inRow[rows[one]];
    std::map<Currency, Vector2> places;
    std::map<size_t, int> placed;
    const float step = nodeSize.y + gap;
    for (const Currency one : resources) {
        const size_t row = rows[one];
        // Each card stands in the middle of its equal share of the width: two in a row get 0.25
        // and 0.75, a quarter of the width to either side of the centre.
        const float share = (static_cast<float>(placed[row]++) + 0.5f) / static_cast<float>(inRow[row]);
        places[one] = {(share - 0.5f) * width, -nodeSize.y / 2 - static_cast<float>(row) * step};
    }
    Widgets::SetSize(nodes->Owner(), {width, static_cast<float>(inRow.size()) * step});

    // Where a line can go down past the rows between two, near both of its ends.
    const auto passage = [&](float from, float to, size_t above, size_t below) {
        constexpr float Beside = 20;
        // Candidates are straight above the target, straight below the source, and close by either
        // side of each card in between. For the first two the detour is the same, so the target's
        // side wins when both are free.
        std::vector<float> blocked, ways{to, from};
        for (const auto& [one, place] : places) {
            if (rows[one] <= above || rows[one] >= below) continue;
            blocked.push_back(place.x);
            for (const float side : {1.0f, -1.0f}) ways.push_back(place.x + side * (nodeSize.x / 2 + Beside));
        }
        std::erase_if(ways, [&](float x) {
            // The limit is 1 less than the distance at which the candidates beside a card were
            // set, so that rounding doesn't rule them out because of their own card.
            return std::ranges::any_of(blocked,
                                       [&](float box) { return std::abs(box - x) < nodeSize.x / 2 + Beside - 1; });
        });
        const auto detour = [&](float x) { return std::abs(x - from) + std::abs(x - to); };
        return ways.empty() ? from : *std::ranges::min_element(ways, {}, detour);
    };
    // Closed ways lie below open ones. Of each kind the longest comes first, and others into the same card join it.
    std::ranges::stable_sort(ways, {}, [&](const Way& way) { return std::pair(way.isOpen, rows[way.from]); });
    // Holds the target, the place of the way down and whether it is open. A later way with the
    // same three stops where it meets the line already drawn. That line starts at least as high
    // up, thanks to the sorting.
    std::set<std::tuple<Currency, float, bool>> passed;
    std::vector<std::vector<Vector2>> flows;
    for (const Way& way : ways) {
        if (way.from == way.to) continue;
        const Vector2 from = places[way.from] - Vector2{0, nodeSize.y / 2},
                      to = places[way.to] + Vector2{0, nodeSize.y / 2};
        const float down = passage(from.x, to.x, rows[way.from], rows[way.to]);
        const bool isNext = rows[way.to] == rows[way.from] + 1;
        // Ways to the next row turn off after a quarter of the gap, longer ones after 0.6 of it,
        // so their level parts don't run over each other. With a gap of 40 that is 10 and 24 below
        // the card.
        const float leave = from.y - gap * (isNext ? 0.25f : 0.6f), turn = to.y + gap * 0.25f;
        std::vector<Vector2> corners{from, {from.x, leave}, {down, leave}};
        if (passed.emplace(way.to, down, way.isOpen).second)
            corners.insert(corners.end(), {{down, turn}, {to.x, turn}, to});
        for (size_t i = 1; i < corners.size(); ++i) AddLine(corners[i - 1], corners[i], way.isOpen);
        // The drops follow the way as it was drawn, so on a joining way they run only as far as
        // the join.
        if (way.isOpen) flows.push_back(corners);
    }
    // Done after all lines, so that the drops are created later than any line. The cards are then
    // moved in front of both and cover the ends.
    for (const auto& flow : flows) LetFlow(flow);
    const auto panels = nodes->Panels();
    for (size_t i = 0; i < panels.size(); ++i) {
        // Relies on the panels coming in the order of the list that was given to ShowAll.
        Widgets::Float(panels[i]->Owner(), {0.5f, 1}, places[resources[i]], nodeSize);
        panels[i]->Owner().MoveToFront();
    }
}

void ProductionChainTab::AddLine(Vector2 from, Vector2 to, bool isOpen) {
    constexpr float Thick = 10;
    SceneObject& line = SceneObject::Create("way", &nodes->Owner());
    Widgets::SetLook(line, isOpen ? "Way" : "WayLocked");
    line.Get<Image>()->takesTaps = false;
    Widgets::Float(line, {0.5f, 1}, (from + to) / 2,
                   {std::abs(from.x - to.x) + Thick, std::abs(from.y - to.y) + Thick});
    lines.emplace_back(&line);
}

void ProductionChainTab::LetFlow(const std::vector<Vector2>& way) {
    constexpr float Speed = 90, Apart = 110;
    float length = 0;
    for (size_t i = 1; i < way.size(); ++i) length += (way[i] - way[i - 1]).Length();
    // A way of 350 gets 3 drops, a third of the way apart, and each takes 350 / 90, almost 4
    // seconds. Even the shortest way gets one.
    const int drops = std::max(1, static_cast<int>(length / Apart));
    for (int i = 0; i < drops; ++i) {
        SceneObject& drop = SceneObject::Create("drop", &nodes->Owner());
        Widgets::SetLook(drop, "GaugeTint");
        drop.Get<Image>()->color = Color::Hex(0xFFF4DA);
        drop.Get<Image>()->takesTaps = false;
        Widgets::Float(drop, {0.5f, 1}, way[0], {16, 16});
        Vector2& place = drop.MakeRect().anchoredPosition;
        // Keeps its own copy of the way, as the list in Draw is gone by the time the tween runs.
        // It writes through a reference into the drop's rectangle, so the tween must not outlive
        // the drop.
        const auto put = [&place, way, length, ahead = static_cast<float>(i) / static_cast<float>(drops)](float share) {
            float left = std::fmod(share + ahead, 1.0f) * length;
            for (size_t next = 1; next < way.size(); ++next) {
                const Vector2 part = way[next] - way[next - 1];
                const float size = part.Length();
                // Parts without length occur, for instance where a way goes straight down. They
                // are skipped, as the division below would fail on them.
                if (left <= size && size > 0) {
                    place = way[next - 1] + part * (left / size);
                    return;
                }
                left -= size;
            }
        };
        To([] { return 0.0f; }, put, 1, length / Speed)
            .SetLoops(Endless)
            .SetTime(TimeKind::Unscaled)
            .SetTarget(&drop)
            .Play(showing);
        // Drops are kept with the lines, so the next Draw destroys them too.
        lines.emplace_back(&drop);
    }
}

void ProductionChainTab::Describe(Fields& fields) { FIELDS(emptyState, nodes, nodeSize, width, gap); }

// ---- the screen ----

void ProductionScreen::OnShow() {
    tabs->radioButtonsGroup->SetCaptions(
        {LocalizableText{"{production.review}"}.Localize(), LocalizableText{"{production.chain}"}.Localize()});
    tabs->Show(0);
    tabs->OnTabSelected().Subscribe(showing, [this](int index) { ShowPanels(index); });
    // The first tab was selected before the subscription began, so its panel is shown here by
    // hand.
    ShowPanels(0);
}

// Index 0 is the review and any other index the chain. The old tab is hidden by force before the
// new one is shown.
void ProductionScreen::ShowPanels(int selectedIndex) {
    UIElementBase& shown = selectedIndex == 0 ? static_cast<UIElementBase&>(*reviewTab) : *chainTab;
    UIElementBase& hidden = selectedIndex == 0 ? static_cast<UIElementBase&>(*chainTab) : *reviewTab;
    hidden.Hide(TransitionMode::Force);
    shown.Show();
}

void ProductionScreen::Describe(Fields& fields) { FIELDS(tabs, reviewTab, chainTab); }

}  // namespace dawn
