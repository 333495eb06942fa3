#include "game/loading/LoadingCover.h"

#include "engine/binding/Binding.h"
#include "engine/canvas/Canvas.h"
#include "engine/scene/World.h"
#include "framework/session/RunningGame.h"
#include "framework/ui/UiManager.h"
#include "game/loading/LoadingScreen.h"

namespace dawn {

void LoadingCover::Create() {
    SceneObject& object = Canvas::Create("Loading").Owner();
    World::Get().KeepAcrossScenes(object);
    auto& cover = object.Add<LoadingCover>();
    BindWidgets(cover);
    cover.Follow();
}

void LoadingCover::Follow() {
    const LoadingScreen& screen = LoadingScreen::Get();
    screen.IsShown().Subscribe(UntilDestroyed(), [this](bool isShown) {
        // A change of place is short. The player sees nothing but the dark, from which the new place comes.
        constexpr float Short = 0.6f, UntilScreensStand = 0.15f;
        const bool isMoving = isShown && RunningGame::Get().isMoving;
        if (isMoving || wasMoving) curtain.Begin(isMoving ? Short : UntilScreensStand);
        wasMoving = isMoving;
        // Over the screens of the game that ends. What opens later stands above it.
        Owner().Get<Canvas>()->order = UiManager::Get().LastSortingOrder();
        Owner().SetActive(isShown);
    });
    screen.Progress().Subscribe(UntilDestroyed(), [this, &screen](float progress) {
        loadingBar->SetValue(progress, true, screen.BeginsAnew() ? 0.0f : -1.0f);
    });
    screen.Tip().Subscribe(UntilDestroyed(), [this](const std::string& tip) { tipText->SetText(tip); });
    screen.DownloadText().Subscribe(UntilDestroyed(), [this](const std::string& text) { downloadText->SetText(text); });
}

void LoadingCover::Describe(Fields& fields) { FIELDS(loadingBar, downloadText, tipText); }

}  // namespace dawn
