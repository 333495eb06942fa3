/*
 * Lets a developer put figures into the scene, choose one by tapping, and animate, equip or print
 * it. Taps are read from the pointer each frame and turned into a point on the ground, which
 * either places a new figure or selects one nearby. A figure selected this way also goes to the
 * fighting panel, which may take it as a hero or as a target.
 */
#include "game/screens/developer/SandboxScreen.h"

#include "engine/canvas/Canvas.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "engine/models/figures/FigureLook.h"
#include "engine/motion/SkeletalAnimation.h"
#include "engine/navigation/NavMesh.h"
#include "framework/camera/CameraController.h"
#include "framework/core/JsonSerializableBehaviour.h"
#include "game/modules/Center.h"

namespace dawn {

// A figure whose fields can be read.
struct SandboxFigure : FigureModel, IJsonEngineComponent {
    std::string Id() const override { return "FigureModel"; }
};

// Dropdown positions are used as indexes into this list, so its order must stay the same between
// filling the options and creating a figure.
static std::vector<FigureLook*> AllFigures() { return Assets::Get().FindAll<FigureLook>(); }

void SandboxScreen::OnShow() {
    agentsDropdown->options.clear();
    for (const FigureLook* look : AllFigures()) agentsDropdown->options.push_back(look->Name());
    itemsDropdown->options.clear();
    for (FigureTool tool : ValuesOf<FigureTool>()) itemsDropdown->options.push_back(NameOf(tool));
    for (const auto& dropdown : {agentsDropdown, itemsDropdown}) dropdown->SetSilently(0);
    const bool areThere = !agentsDropdown->options.empty();
    createButton->SetText(areThere ? "Create" : "No agents found");
    createButton->SetInteractable(areThere);
    // The handlers below use the selected figure without a check; it is Select that keeps their
    // buttons off while there is none.
    Select(nullptr);
    fightingPanel->Show();

    createButton->Clicks().Subscribe(showing, [this] {
        isPlacing = true;
        createButton->SetText("Click on ground!");
        createButton->SetInteractable(false);
    });
    playButton->Clicks().Subscribe(showing, [this] {
        // Enables the animation too, since the pause button may have stopped it.
        selected->Play(animationDropdown->options.at(static_cast<size_t>(animationDropdown->Chosen())), true)
            .SetEnabled(true);
    });
    pauseButton->Clicks().Subscribe(showing, [this] {
        auto& animation = *selected->Owner().Get<SkeletalAnimation>();
        animation.SetEnabled(!animation.IsEnabled());
    });
    equipButton->Clicks().Subscribe(showing, [this] {
        selected->carries = ValuesOf<FigureTool>().at(static_cast<size_t>(itemsDropdown->Chosen()));
    });
    disarmButton->Clicks().Subscribe(showing, [this] { selected->carries = FigureTool::None; });
    printButton->Clicks().Subscribe(
        showing, [this] { selected->Owner().GetOrAdd<JsonSerializableBehaviour>().PrintInConsole(); });
    Frame::Get().On(FrameStep::Update).Subscribe(showing, [this] {
        const Vector2 pixel = Input::Get().PointerPosition();
        // Controls that belong to other screens count as the world too; only those below this
        // screen hold a tap back.
        const SceneObject* control = Screen::Get().Find(pixel);
        // Around its window, the screen is only a veil.
        const bool isInWorld = !control || control == &Owner() || !control->IsBelow(Owner());
        if (Input::Get().DidPointerGoDown() && isInWorld) OnTap(pixel);
    });
}

void SandboxScreen::OnHide() {
    for (const auto& figure : std::exchange(figures, {})) {
        if (figure) Destroy(&figure->Owner());
    }
    // Otherwise the first tap on the ground in the next showing would place a figure.
    isPlacing = false;
}

void SandboxScreen::OnTap(Vector2 pixel) {
    const auto* camera = ServicesRegistry::Get<ICameraController>();
    const auto ground = camera ? camera->Camera().GroundPoint(pixel) : std::nullopt;
    if (!ground) return;
    // Placing ends with the first tap that meets the ground; one that misses it has returned above
    // and leaves the mode on. Where the NavMesh gives no point nearby, the tapped point itself is
    // used.
    if (std::exchange(isPlacing, false)) return Create(NavMesh::Get().Nearest(*ground, 1).value_or(*ground));
    for (const auto& figure : figures) {
        // Takes the first figure closer than 1.5, in order of creation: 1.4 is a hit, 1.5 is not.
        // A tap near none of them keeps the selection.
        if (!figure || Distance(figure->Owner().Position(), *ground) >= 1.5f) continue;
        Select(figure.Get());
        fightingPanel->OnSelected(*figure);
        break;
    }
}

void SandboxScreen::Create(Vector3 place) {
    SceneObject& object =
        SceneObject::Create("sandbox", ICenter::Current() ? ICenter::Current()->CenterObject() : nullptr);
    object.SetPosition(place);
    auto& figure = object.Add<SandboxFigure>(
        [this](FigureModel& model) { model.picture = AllFigures().at(static_cast<size_t>(agentsDropdown->Chosen())); });
    figures.emplace_back(&figure);
    createButton->SetText("Create");
    createButton->SetInteractable(true);
    Select(&figure);
    // If the panel is waiting for a target, the new figure becomes that target at once.
    fightingPanel->OnSelected(figure);
}

void SandboxScreen::Select(FigureModel* figure) {
    selected = figure;
    selectedAgentName->SetText(figure ? figure->picture->Name() : "Click on agent...");
    for (const auto& button : {playButton, pauseButton, equipButton, disarmButton, printButton})
        button->SetInteractable(figure != nullptr);
    animationDropdown->options.clear();
    if (figure) {
        // Playing Idle is also the way to reach the skeleton and its clips, so selecting a figure
        // puts it back to Idle.
        const auto* animation = &figure->Play("Idle", true);
        for (const auto& clip : animation->skeleton->clips) animationDropdown->options.push_back(clip.name);
    }
    animationDropdown->SetSilently(0);
}

void SandboxScreen::Describe(Fields& fields) {
    FIELDS(selectedAgentName, agentsDropdown, createButton, animationDropdown, playButton, pauseButton, itemsDropdown,
           equipButton, disarmButton, printButton, fightingPanel);
}

}  // namespace dawn
