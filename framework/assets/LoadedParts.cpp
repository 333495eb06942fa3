#include "framework/assets/LoadedParts.h"

#include "engine/base/Fields.h"
#include "engine/base/Types.h"
#include "engine/frame/Frame.h"

namespace dawn {

void LoadedPicture::OnEnable() {
    loader.image = Owner().Get<ISpriteView>();
    loader.loadedColor = loadedColor;
    loader.LoadImmediate(picture);
}
void LoadedPicture::Describe(Fields& fields) { FIELDS(picture, loadedColor); }

void LoadedTemplate::Load() {
    if (std::exchange(isLoaded, true)) return;
    Frame::Get().After(loading, delay, [this] {
        Start(loading, [this](CancellationToken cancel) -> Task<> {
            made = co_await source.GetGameObjectAsync(&Owner(), cancel);
        });
    });
}

void LoadedTemplate::Release() {
    loading.Renew();
    isLoaded = false;
    source.Release(std::exchange(made, nullptr).Get());
}

void LoadedTemplate::OnDisable() {
    if (!staysLoaded) Release();
}

void LoadedTemplate::Describe(Fields& fields) { FIELDS(source, delay, staysLoaded); }

void RegisterLoadedParts(Types& types) {
    types.Add<LoadedPicture>();
    types.Add<LoadedTemplate>();
}

}  // namespace dawn
