/*
 * Shows the current battle as figures, slot markers and row lights, and moves the camera for it.
 * Update watches for a change of the registered IBattleController, clears the old figures and lets
 * Follow subscribe to the new one; its agents, state and selected cards then drive what is shown.
 * Those subscriptions live in showing, which is renewed with each change. BattleCameraBehaviour
 * replaces the city's camera while it is enabled and glides between views on request.
 */
#include "game/battles/scene/BattlerBehaviour.h"

#include <algorithm>

#include "engine/models/SolidModel.h"
#include "engine/templates/Template.h"
#include "framework/camera/CameraController.h"
#include "game/battles/CharacterSelector.h"

namespace dawn {

// ---- who is there ----

void BattlerBehaviour::Update() {
    IBattleController* now = ServicesRegistry::Get<IBattleController>();
    if (now == shown) return;
    // Set before Follow, because ShowSlots reads the layout and state through shown.
    shown = now;
    // Ends the subscriptions to the former controller before its figures go, so no late event can
    // add or remove one.
    showing.Renew();
    for (const auto& each : figures) {
        if (each) Destroy(&each->Owner());
    }
    figures.clear();
    if (now) Follow(*now);
}

void BattlerBehaviour::Follow(IBattleController& controller) {
    // Agents that exist already are added by hand; the subscription covers those who come later.
    for (const auto& agent : controller.Agents()) AddFigure(agent);
    controller.AgentAdded().Subscribe(showing, [this](const auto& agent) { AddFigure(agent); });
    controller.AgentRemoved().Subscribe(showing, [this](const auto& agent) {
        const auto isGone = [&](const auto& each) { return each && each->Agent() == agent.get(); };
        const auto found = std::ranges::find_if(figures, isGone);
        // The dead lie where they fell for a while.
        if (found != figures.end() && agent->Alive()) Destroy(&(*found)->Owner());
        // Also clears out entries whose figures have vanished by themselves since the last
        // removal.
        std::erase_if(figures, [](const auto& each) { return !each; });
    });
    controller.CurrentState().Subscribe(showing, [this](BattleState state) {
        if (state == BattleState::Finished) Cheer();
        if (auto* camera = Owner().Get<BattleCameraBehaviour>(); camera && state == BattleState::Active)
            camera->OnBattleStarted();
        ShowSlots();
    });
    if (const auto* selector = ServicesRegistry::Get<ICharacterSelector>()) {
        selector->CharacterCards().Changes().Subscribe(showing, [this] { ShowSlots(); });
    }
}

void BattlerBehaviour::AddFigure(const std::shared_ptr<BattlerAgent>& agent) {
    if (!figure) return;
    auto* made = figure->Instantiate(&Owner()).Get<BattlerFigure>();
    if (!made) return;
    made->Setup(agent);
    // Enemies wait at the common entrance, drawn closer together: one whose place is at x = 5
    // waits 2 to the side of it. LetEnemiesIn sends them on.
    if (enemiesComeFrom && agent->Side() == BattleSide::Enemy)
        made->WaitAt(*enemiesComeFrom + Vector3{agent->Position().x * 0.4f, 0, 0});
    figures.emplace_back(made);
}

void BattlerBehaviour::LetEnemiesIn() {
    for (const auto& each : figures) {
        if (each) each->ComeIn();
    }
}

bool BattlerBehaviour::AllStand() const {
    // True as well when there are no figures.
    return std::ranges::none_of(figures, [](const auto& each) { return each && each->IsComing(); });
}

void BattlerBehaviour::Cheer() {
    for (const auto& each : figures) {
        if (each) each->Cheer();
    }
}

void BattlerBehaviour::CalmDown() {
    for (const auto& each : figures) {
        if (each) each->CalmDown();
    }
}

void BattlerBehaviour::ShowSlots() {
    const auto* selector = ServicesRegistry::Get<ICharacterSelector>();
    // Places are shown only during the selection; otherwise count is 0, which hides the markers
    // below without destroying them.
    const int count = slot && selector && shown->CurrentState() == BattleState::NotActive
                          ? static_cast<int>(selector->CharacterCards()->size())
                          : 0;
    // Markers are made when first needed and used again later, so a slot's position and icon are
    // set just once.
    while (static_cast<int>(slots.size()) < count) {
        SceneObject& made = slot->Instantiate(&Owner());
        const int index = static_cast<int>(slots.size());
        made.SetPosition(shown->Layout().SlotPlace(index));
        // Icons start at row value 1, which takes rowIcons[0]. A row of 0 or one beyond the list
        // keeps the sign's own picture.
        const auto row = static_cast<size_t>(shown->Layout().slots[static_cast<size_t>(index)]);
        if (auto* sign = made.GetHereOrBelow<PropModel>(); sign && row > 0 && row <= rowIcons.size())
            sign->picture = rowIcons[row - 1];
        if (auto* mark = made.Get<GroundMark>())
            mark->SetDisc({1.1f, 1.1f}, Color::White().WithAlpha(0.05f), Color::White().WithAlpha(0.35f));
        slots.emplace_back(&made);
    }
    const auto isTaken = [&](BattleRowType row) {
        const auto& cards = selector->CharacterCards().Get();
        for (size_t i = 0; i < cards.size(); ++i) {
            if (cards[i] != CardID::None && shown->Layout().slots[i] == row) return true;
        }
        return false;
    };
    // Whoever is alone in his row stands in its middle, so only empty rows show their places.
    for (int i = 0; i < static_cast<int>(slots.size()); ++i) {
        const auto place = static_cast<size_t>(i);
        // The comparison with count must come first: isTaken uses the selector, which may be null
        // when count is 0.
        slots[place]->SetActive(i < count && !isTaken(shown->Layout().slots[place]));
    }
    ShowRows(count > 0 ? selector : nullptr);
}

// A row shines when nobody else fits into it, and all of them when the team is complete.
void BattlerBehaviour::ShowRows(const ICharacterSelector* selector) {
    // The lights are built anew on each call, as their colours and extent depend on the cards.
    for (const auto& row : rows) {
        if (row) Destroy(&row->Owner());
    }
    rows.clear();
    if (!selector) return;
    const auto& cards = selector->CharacterCards().Get();
    const auto& places = shown->Layout().slots;
    // Complete means that at least MostHeroes slots are filled. With seven slots and five heroes
    // at most, that is so when no more than two are empty.
    const bool isComplete =
        std::ranges::count(cards, CardID::None) <= static_cast<int>(cards.size()) - selector->MostHeroes();
    for (const auto row : {BattleRowType::Front, BattleRowType::Middle, BattleRowType::Back}) {
        // Starts inside out, so that low stays above high if the row has no slot at all, and the
        // row is then skipped.
        Vector3 low{1e9f, 0, 1e9f}, high = -low;
        bool isFull = true;
        for (size_t i = 0; i < cards.size(); ++i) {
            if (places[i] != row) continue;
            const Vector3 place = shown->Layout().SlotPlace(static_cast<int>(i));
            // The width grows over all slots of the row, with a margin of 2.4 on both sides, while
            // the depth comes from the last one. Slots of one row are thus taken to share the same
            // z.
            low = {std::min(low.x, place.x - 2.4f), 0, place.z - 1.15f};
            high = {std::max(high.x, place.x + 2.4f), 0, place.z + 1.15f};
            isFull = isFull && cards[i] != CardID::None;
        }
        if (low.x > high.x) continue;
        auto& mark = SceneObject::Create("Row", &Owner()).Add<GroundMark>();
        const Color color =
            isComplete || isFull ? Color::Hex(0xFFD36B).WithAlpha(0.5f) : Color::White().WithAlpha(0.16f);
        const float middle = (low.x + high.x) / 2;
        // Two quads meet in the middle at full colour and fade to nothing at the outer ends.
        for (float end : {low.x, high.x}) {
            const Color none = color.WithAlpha(0);
            mark.AddQuad({{middle, 0, low.z}, color}, {{middle, 0, high.z}, color}, {{end, 0, high.z}, none},
                         {{end, 0, low.z}, none});
        }
        rows.emplace_back(&mark);
    }
}

void BattlerBehaviour::Describe(Fields& fields) { FIELDS(figure, slot, rowIcons, enemiesComeFrom); }

// ---- the camera ----

void BattleCameraBehaviour::View::Describe(Fields& fields) { FIELDS(focus, zoom, rotation); }

void BattleCameraBehaviour::OnStart() {
    city = ServicesRegistry::Get<ICameraController>();
    // Only one of the two cameras should be on; OnDisable hands back to the city's.
    if (city) city->Owner().SetActive(false);
    SceneObject& object = rig->Instantiate(&Owner());
    camera = object.GetHereOrBelow<CameraController>();
    // The player can't move or zoom this camera; its views are set by GlideTo and StayOn.
    camera->Movement().Lock();
    camera->Zoom().TurnOff();
    camera->Owner().SetRotation(Quaternion::Euler(cameraRotation));
    GlideTo(preparation, 0);
    // Turns the difference in zoom into a way along the view: from 20 to 12 the camera would go 8
    // forward.
    const Vector3 nearer = camera->Owner().Forward() * (preparation.zoom - battle.zoom);
    // Has to follow GlideTo, which resets this value.
    camera->Camera().next = {battle.focus - preparation.focus + nearer, 0};
}

void BattleCameraBehaviour::GlideTo(const View& view, float duration) {
    if (!camera) return;
    camera->Camera().next.reset();
    // Releases an object that the camera may still be following, as it would compete with the
    // glide.
    StayOn(nullptr);
    // Unscaled time keeps the glide equally long at every battle speed.
    camera->Movement().FocusDurationBased(view.focus, duration, Ease::InOutQuad).SetTime(TimeKind::Unscaled);
    camera->Movement()
        .RotateDurationBased(view.rotation.value_or(cameraRotation), duration)
        .SetTime(TimeKind::Unscaled);
    camera->Zoom().SetZoomDurationBased(view.zoom, duration).SetTime(TimeKind::Unscaled);
}

void BattleCameraBehaviour::StayOn(SceneObject* moving) {
    if (!camera) return;
    // Drops the former lock first, so that following can pass from one object to another or end in
    // a plain lock.
    camera->Movement().Unlock();
    if (moving) camera->Movement().LockOnElement(*moving);
    else camera->Movement().Lock();
}

void BattleCameraBehaviour::OnDisable() {
    if (camera) camera->Owner().SetActive(false);
    if (city) city->Owner().SetActive(true);
}

void BattleCameraBehaviour::Describe(Fields& fields) {
    FIELD(rig, Required());
    FIELDS(cameraRotation, preparation, battle, cameraTransitionDuration);
}

}  // namespace dawn
