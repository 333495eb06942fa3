/*
 * Finds the picture and the texts of a currency. Skin() asks the ResourceSkinProvider of the
 * running frame, which goes through the registered settings in their order and stops at the first
 * skin. Seasonal and event skins choose anew at each call and fall back on their own base fields,
 * so a name or icon that a screen keeps can be out of date after a change of season or event.
 */
#include "game/resources/ResourceSkin.h"

#include <algorithm>

#include "framework/core/ServicesRegistry.h"

namespace dawn {

void ResourceSkin::Describe(Fields& fields) {
    FIELDS(icon);
    FIELD(name, Required());
    FIELDS(description);
}

void SkinableEventResourceSkin::Entry::Describe(Fields& fields) { FIELDS(icon, name, description); }
void SkinableEventResourceSkin::Describe(Fields& fields) {
    ResourceSkin::Describe(fields);
    FIELDS(icons);
}

SpriteSource SkinableEventResourceSkin::Icon() const {
    // An entry of the season replaces the base as a whole: a text that it leaves empty is not
    // taken from the base.
    const Entry* now = icons.Find(ISeason::Current());
    return now ? now->icon : ResourceSkin::Icon();
}
std::string SkinableEventResourceSkin::Name() const {
    const Entry* now = icons.Find(ISeason::Current());
    return now ? now->name.Localize() : ResourceSkin::Name();
}
std::string SkinableEventResourceSkin::Description(const TokenList& tokens) const {
    const Entry* now = icons.Find(ISeason::Current());
    return now ? now->description.Localize(tokens) : ResourceSkin::Description(tokens);
}

const ResourceSkin* ResourcesSkinSettings::Find(Currency currency) const {
    const Handle<ResourceSkin>* found = resources.Find(currency);
    return found ? found->Get() : nullptr;
}

void ResourcesSkinSettings::Describe(Fields& fields) { FIELDS(resources, productionChain); }

// Null stands for two cases, no such service and plain chips. The methods below then use the
// skin's own fields.
static const ResourceSkin* OfEvent() {
    const auto* events = ServicesRegistry::Get<IChipsOfEvents>();
    return events ? events->ChipsSkin() : nullptr;
}
SpriteSource EventChipsSkin::Icon() const {
    const ResourceSkin* own = OfEvent();
    return own ? own->Icon() : ResourceSkin::Icon();
}
std::string EventChipsSkin::Name() const {
    const ResourceSkin* own = OfEvent();
    return own ? own->Name() : ResourceSkin::Name();
}
std::string EventChipsSkin::Description(const TokenList& tokens) const {
    const ResourceSkin* own = OfEvent();
    return own ? own->Description(tokens) : ResourceSkin::Description(tokens);
}

void ResourceSkinProvider::Register(Lifetime& life, const ResourcesSkinSettings* settings) {
    if (!settings) return;
    all.push_back(settings);
    // Takes out one entry, not every equal one, so settings that were registered twice count until
    // both lifetimes have ended.
    life.Add(Subscription([settings] {
        auto& all = Get().all;
        auto found = std::ranges::find(all, settings);
        if (found != all.end()) all.erase(found);
    }));
}

const ResourceSkin* ResourceSkinProvider::Get(Currency currency) const {
    for (const ResourcesSkinSettings* settings : all) {
        // Settings that came first win. An entry whose handle gives null does not end the search,
        // and later settings may still have a skin.
        if (const ResourceSkin* skin = settings->Find(currency)) return skin;
    }
    return nullptr;
}

std::vector<Currency> ResourceSkinProvider::Currencies() const {
    std::vector<Currency> currencies;
    for (const ResourcesSkinSettings* settings : all) {
        for (const auto& [currency, skin] : settings->resources) {
            if (std::ranges::count(currencies, currency) == 0) currencies.push_back(currency);
        }
    }
    return currencies;
}

const ResourceSkin* Skin(Currency currency) { return ResourceSkinProvider::Get().Get(currency); }

SpriteSource Icon(Currency currency) {
    const ResourceSkin* skin = Skin(currency);
    return skin ? skin->Icon() : SpriteSource();
}

const IResourceSkin* ProductionOrResourceSkin(Currency currency) {
    auto* city = ServicesRegistry::Get<IProductionResources>();
    const IResourceSkin* resource = city ? city->FindResource(currency) : nullptr;
    return resource ? resource : Skin(currency);
}

}  // namespace dawn
