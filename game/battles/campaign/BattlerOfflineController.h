#pragma once

#include "game/city/CenterOfflineController.h"
#include "game/modes/BattlerMode.h"

namespace dawn {

struct BattlerOfflineSettings : SettingsComponent {
    float offlineLimit = 2;  // hours
    Currency incomeCurrencyType = Currency::CardLevelResource;
    Handle<ProgressiveValueAsset> incomePerMinute;  // by battles won
    float adsIncomeMultiplier = 1.5f;
    void Describe(Fields& fields) override;
};

// Whoever has won a battle is feared: that brings him something each minute, until he has to collect it.
class BattlerOfflineController : public BaseOfflineController, public IModePart, public ICurrencyIncomeSubProvider {
public:
    static constexpr float FREQUENCY = 5;  // in seconds: so often the income grows

    void SetEntity(Entity& e) override;
    void Load() override;
    void Disable() override;

    // Whether the player earns anything from his victories.
    const Property<bool>& Active() const { return active; }
    const Property<BigNumber>& Income() const { return income; }
    BigNumber IncomePerMinute(int battlesWon) const;
    float OfflineLimitHours() const;
    float OfflineLimit() const override { return OfflineLimitHours() * 3600; }
    float Progress() const { return OfflineTime() / OfflineLimit(); }
    bool IsFull() const { return AwayTime() >= OfflineLimit(); }
    // Pays out what has gathered, and more of it after a video.
    void Collect(bool hasIncomeMultiplier);

    bool Get(Currency id, CurrencyIncomeInfo& value) override;

private:
    void RecalculateIncome();
    void RestartUpdateTimer();

    const BattlerOfflineSettings* settings = nullptr;
    Property<bool> active{false};
    Property<BigNumber> income;
    Lifetime loaded, counting;
};

}  // namespace dawn
