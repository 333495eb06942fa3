/*
 * Makes the templates that a ProjectScene asset lists, as one step of a sequence, and registers
 * the types of loading. PrepareProjectScene starts a load for each reference before it waits for
 * them together.
 */
#include "game/loading/ProjectScene.h"

#include "engine/base/Log.h"
#include "engine/base/Types.h"
#include "engine/content/Assets.h"
#include "game/loading/LoadingCover.h"
#include "game/loading/LoadingScreen.h"

namespace dawn {

namespace {

// The game starts without what is missing.
Task<> Make(LoadHandle load) {
    // Caught for each template on its own, so one that fails is logged and the others are still
    // made.
    try {
        co_await load.Done();
        load.Result<Template>()->Instantiate();
    } catch (...) {
        LogCurrentException("project scene");
    }
}

}  // namespace

void RegisterLoading(Types& types) {
    types.Add<LoadingCover>();
    types.Add<LoadingTips>();
    types.Add<ProjectScene>();
}

StackState PrepareProjectScene() {
    return [] {
        std::vector<Task<>> making;
        if (auto* scene = Assets::Get().FindUnique<ProjectScene>()) {
            for (const AssetReference& asset : scene->assets) {
                making.push_back(Make(Assets::Get().Load<Template>(asset.RuntimeKey())));
            }
        }
        return WhenAll(std::move(making));
    };
}

}  // namespace dawn
