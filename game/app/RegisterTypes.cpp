#include "engine/audio/AudioSource.h"
#include "engine/base/Types.h"
#include "engine/graphics/Sprite.h"
#include "engine/templates/Template.h"
#include "framework/audio/AudioService.h"
#include "framework/core/ConfigAssets.h"
#include "framework/core/MessageRouting.h"
#include "framework/entities/Components.h"
#include "framework/localization/Localization.h"
#include "framework/saves/Patches.h"
#include "framework/time/TimeSystem.h"
#include "framework/utilities/Entity.h"
#include "game/account/GameInstanceController.h"
#include "game/app/App.h"
#include "game/app/PlainCenterController.h"
#include "game/loading/ProjectScene.h"
#include "game/modes/VirodaMode.h"
#include "game/numbers/ProgressiveValues.h"

namespace dawn {

void RegisterTypes() {
    Types& types = Types::Get();
    RegisterGraphics(types);
    RegisterAudio(types);
    RegisterTemplates(types);
    RegisterConfigAssets(types);
    RegisterMessageRouting(types);
    RegisterUtilities(types);
    RegisterEntities(types);
    RegisterTime(types);
    RegisterAudioService(types);
    RegisterLocalization(types);
    RegisterSaves(types);
    RegisterLoading(types);
    RegisterNumbers(types);
    RegisterAccount(types);
    RegisterModes(types);
    types.Add<CenterStatus>(TypeAlias::CenterStatus);
    types.Add<PlainCenterController>(TypeAlias::CenterController);
}

}  // namespace dawn
