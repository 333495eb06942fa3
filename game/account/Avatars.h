#pragma once

#include "engine/reactive/Property.h"
#include "framework/assets/SpriteLoader.h"
#include "game/numbers/BigNumber.h"

// Players and their rivals in lists and tables.
namespace dawn {

class SaveStream;

class IUnitAvatar {
public:
    virtual ~IUnitAvatar() = default;
    // As its owner wrote it: labels that read markup are given Literal(Name()).
    virtual std::string Name() const = 0;
    virtual SpriteSource Portrait() const = 0;
};

// The player, as he is called now.
class PlayerAvatar : public IUnitAvatar {
public:
    std::string Name() const override;
    int PortraitIndex() const;
    SpriteSource Portrait() const override;
};

// Another player, as the server knows him.
class CustomizableAvatar : public IUnitAvatar {
public:
    CustomizableAvatar() = default;
    CustomizableAvatar(std::string name, int portraitIndex) : name(std::move(name)), portraitIndex(portraitIndex) {}

    std::string Name() const override { return name; }
    // The nearest there is for an index that this game does not know.
    SpriteSource Portrait() const override;

private:
    std::string name;
    int portraitIndex = -1;
};

// A rival that the game made up, out of the names and portraits that it has.
class BotAvatar : public IUnitAvatar {
public:
    // One who has never chosen a name is called like all such, with a number behind.
    static BotAvatar Make(bool isDefault);

    std::string Name() const override;
    SpriteSource Portrait() const override;
    void Save(SaveStream& s);

private:
    int nameIndex = -1, defaultNumber = -1, spriteIndex = -1;
};

// Somebody in a table of points.
class RankedUnit {
public:
    virtual ~RankedUnit() = default;
    virtual const IUnitAvatar& Avatar() const = 0;

    Property<BigNumber> points;
    Property<int> place;  // 1 for the first, 0 while he has none
};

}  // namespace dawn
