#pragma once

#include <array>

#include "framework/core/SaveStream.h"
#include "game/cards/CharacterCard.h"
#include "game/raids/Troops.h"

namespace dawn {

class RaidArmy;

#define TROOPS_MODIFIERS(X) X(None, 0) X(Strengthen, 1) X(Weaken, 2)
NAMED_ENUM(TroopsModifier, int32_t, TROOPS_MODIFIERS)

// The troops of one kind in an army, as strong as they are against the other one.
class RaidArmyTroops : public Mortal {
public:
    RaidArmyTroops(RaidArmy& army, TroopsType type) : troopsType(type), raidArmy(army) {}

    const TroopsType troopsType;

    bool IsPlayer() const;
    int GetAmount() const;
    void SetAmount(int amount);
    int GetLosses() const;
    void SetLosses(int amount);
    void SetMaxLosses() { SetLosses(GetAmount()); }
    // The level of the player's troops is that of this moment, also for those who are away. The enemy's never changes.
    int TroopsLevel() const;

    // ---- what strengthens or weakens them ----

    // How the enemies that they stand against change the power of the player's troops.
    float FormationModifier() const { return formationModifier; }
    // The heroes whose skills act on these troops.
    const std::vector<Handle<CharacterCard>>& HeroModifiers() const { return heroModifierList; }
    float GetHeroFactors() const;
    float Factor() const;
    TroopsModifier Modifier() const { return modifier; }
    void AddHeroModifier(CharacterCard& card);
    void SetFormationModifier(float value);
    void ClearModifiers();

    // ---- power: of them all and of one, as raids count it ----

    int RealPower() const { return RealPower(GetAmount()); }
    int RealPower(int units) const;
    int UnitRealPower() const { return RealPower(1); }
    int LossesPower() const;
    int StartRaidPrice() const;  // in oil

private:
    TroopsModifier GetTroopsModifier() const;

    RaidArmy& raidArmy;
    std::vector<Handle<CharacterCard>> heroModifierList;
    TroopsModifier modifier = TroopsModifier::None;
    float formationModifier = 1;
};

class RaidArmy : public Object, public IBinarySerializable {
public:
    RaidArmy();
    RaidArmy(const RaidArmy&) = delete;

    virtual bool IsPlayer() const = 0;
    int GetAmount(TroopsType type) const { return troops[Index(type)]; }
    void SetAmount(TroopsType type, int amount) { troops[Index(type)] = amount; }
    int GetLosses(TroopsType type) const { return losses[Index(type)]; }
    void SetLosses(TroopsType type, int amount) { losses[Index(type)] = amount; }

    RaidArmyTroops& GetTroops(TroopsType type) const { return *groups[Index(type)]; }
    const std::array<std::shared_ptr<RaidArmyTroops>, 3>& AllTroops() const { return groups; }

    int RealPower() const;
    int LossesPower() const;
    bool IsAnyAssigned() const;
    void SetMaxLosses();
    void ClearModifiers();

    void Save(SaveStream& s) override;

private:
    static size_t Index(TroopsType type) { return static_cast<size_t>(RaidsExtensions::ToIndex(type)); }

    std::vector<int32_t> troops, losses;
    std::array<std::shared_ptr<RaidArmyTroops>, 3> groups;
};

class RaidEnemyArmy : public RaidArmy {
public:
    bool IsPlayer() const override { return false; }
    // The share of its power that such troops have; 1 for an army without any.
    float GetEnemyModifier(TroopsType type) const;
};

class RaidPlayerArmy : public RaidArmy {
public:
    static constexpr int CARDS_REQUIRED = 3;

    bool IsPlayer() const override { return true; }
    CardID GetCard(int index) const { return cardIds.at(static_cast<size_t>(index)); }
    void SetCard(int index, CardID id) { cardIds.at(static_cast<size_t>(index)) = id; }
    bool IsCardAssigned(int index) const { return GetCard(index) != CardID::None; }
    bool AreCardsAssigned() const;
    // Tells only of the changes from now on.
    Stream<CardID> OnCardUpdated(int index) const { return cardIds.at(static_cast<size_t>(index)).Changes(); }
    Stream<CardID> OnAnyCardUpdated() const;
    // Sends the player's troops that are left back to where they wait.
    void ReturnTroops() const;

    void Save(SaveStream& s) override;

private:
    std::array<Property<CardID>, CARDS_REQUIRED> cardIds;
};

}  // namespace dawn
