#pragma once

#include "engine/content/Asset.h"
#include "engine/frame/Frame.h"
#include "framework/assets/SpriteLoader.h"
#include "framework/entities/Component.h"
#include "framework/localization/LocalizableText.h"
#include "game/resources/Currency.h"
#include "game/resources/Season.h"

// How currencies, needs and all else that screens show as a resource look and what they are called.
namespace dawn {

class IResourceSkin {
public:
    virtual ~IResourceSkin() = default;
    virtual SpriteSource Icon() const { return {}; }
    virtual std::string Name() const = 0;
    virtual std::string Description(const TokenList& tokens = {}) const { return ""; }
    // Leads to where the resource is made or explained. None where there is no such place.
    virtual Callback<void()> RedirectAction() const { return {}; }
};

class ResourceSkin : public Asset, public IResourceSkin {
public:
    SpriteSource icon;
    LocalizableText name, description;

    SpriteSource Icon() const override { return icon; }
    std::string Name() const override { return name.Localize(); }
    std::string Description(const TokenList& tokens = {}) const override { return description.Localize(tokens); }

    void Describe(Fields& fields) override;
};

// Dresses a currency that each season calls something else.
class SkinableEventResourceSkin : public ResourceSkin {
public:
    struct Entry {
        SpriteSource icon;
        LocalizableText name, description;
        void Describe(Fields& fields);
    };
    OrderedMap<SkinableEventType, Entry> icons;

    SpriteSource Icon() const override;
    std::string Name() const override;
    std::string Description(const TokenList& tokens = {}) const override;
    void Describe(Fields& fields) override;
};

// A service that tells how chips look in the event where the player is, or which he looks at. None where they are
// plain.
class IChipsOfEvents {
public:
    virtual ~IChipsOfEvents() = default;
    virtual const ResourceSkin* ChipsSkin() const = 0;
};
class EventChipsSkin : public ResourceSkin {
public:
    SpriteSource Icon() const override;
    std::string Name() const override;
    std::string Description(const TokenList& tokens = {}) const override;
};

// Stands in for the resource of what makes nothing to be shown.
class DummyResourceSkin : public IResourceSkin {
public:
    std::string Name() const override { return "Dummy Resource"; }
};

// The account has one for the currencies that all cities share, and each city one for its own.
class ResourcesSkinSettings : public SettingsComponent {
public:
    OrderedMap<Currency, Handle<ResourceSkin>> resources;
    // the picture that shows how they are made from each other
    AssetReference productionChain;

    const ResourceSkin* Find(Currency currency) const;
    void Describe(Fields& fields) override;
};

// The skins that count now: the account's first, then those of the loaded city.
class ResourceSkinProvider {
public:
    static ResourceSkinProvider& Get() { return Frame::Get().Own<ResourceSkinProvider>(); }  // of the running game

    // Does nothing when there are no settings.
    void Register(Lifetime& life, const ResourcesSkinSettings* settings);
    // Gives none for a currency that nobody shows.
    const ResourceSkin* Get(Currency currency) const;
    // All currencies that have a skin, each once.
    std::vector<Currency> Currencies() const;

private:
    std::vector<const ResourcesSkinSettings*> all;
};

const ResourceSkin* Skin(Currency currency);
SpriteSource Icon(Currency currency);

// The loaded city knows more of the resources that it makes. It registers as this service.
class IProductionResources {
public:
    virtual ~IProductionResources() = default;
    // Gives none for what the city does not make.
    virtual const IResourceSkin* FindResource(Currency currency) const = 0;
    // What the modules make that are built and have workers, in their order; water and oil aside.
    virtual std::vector<Currency> MadeNow() const = 0;
};
// Finds the city's resource, or else the skin.
const IResourceSkin* ProductionOrResourceSkin(Currency currency);

}  // namespace dawn
