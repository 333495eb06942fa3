#include "engine/models/PropPicture.h"

#include "engine/base/Fields.h"

namespace dawn {

template <class Use>
static auto AsModel(const PropPicture& picture, Use use) {
    PropModel model;
    model.shape = picture.thing;
    model.size = picture.extent;
    model.color = picture.paint;
    model.variant = picture.variant;
    return use(model);
}

Mesh PropPicture::Build() const {
    return AsModel(*this, [](const PropModel& model) { return model.Build(); });
}

// In its frame, if it has one.
uint64_t PropPicture::LookId() const {
    return Sprite::LookId() * 31 + AsModel(*this, [](const PropModel& model) { return model.LookId(); });
}

void PropPicture::Describe(Fields& fields) {
    Sprite::Describe(fields);
    fields.Add("thing", thing);
    fields.Add("extent", extent);
    fields.Add("paint", paint);
    fields.Add("variant", variant);
}

}  // namespace dawn
