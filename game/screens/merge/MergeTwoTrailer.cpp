#include "game/screens/merge/MergeTwoTrailer.h"

#include "engine/frame/Timing.h"
#include "framework/input/Clicks.h"
#include "game/merge/MergeTwoService.h"
#include "game/modules/ModuleBehaviour.h"

namespace dawn {

void MergeTwoTrailerBehaviour::OnWake() {
    model = Owner().Get<BuildingModel>();
    MakeSolid(Owner(), model->Size());
    OnClickWithinThresholdAsObservable(&Owner(), 0.02f).Subscribe(UntilDestroyed(), [] {
        if (auto* service = MergeTwoService::Get()) service->OpenMergeScreen();
    });
    NowAndEvery(1, TimeKind::Game).Subscribe(UntilDestroyed(), [this] {
        const auto* service = MergeTwoService::Get();
        model->sign = service && service->IsUnlocked() ? openSign : closedSign;
    });
}

void MergeTwoTrailerBehaviour::Describe(Fields& fields) { FIELDS(openSign, closedSign); }

}  // namespace dawn
