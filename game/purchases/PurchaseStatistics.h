#pragma once

#include <optional>

#include "engine/system/DateTime.h"
#include "framework/entities/EntityController.h"

// What the account has bought, for offers that suit the player.
namespace dawn {

class InAppPurchaseConfig;
class Types;

struct GlobalInAppStatus : Component {
    struct PurchaseInfo {
        int segmentationPrice = 0;
        DateTime dateTime;
        void Save(SaveStream& s);
    };
    int totalSpentOnInApps = 0;
    std::vector<PurchaseInfo> purchaseInfos;

    int CountPurchases() const { return static_cast<int>(purchaseInfos.size()); }
    std::optional<DateTime> LastPurchaseDateTime() const;
    float AveragePerPurchase() const;
    void AddPurchase(const InAppPurchaseConfig& config);
    void Save(SaveStream& s) override;

    // The statistics of the account.
    static GlobalInAppStatus& Get();
};

class GlobalInAppController : public EntityController {
public:
    void SetEntity(Entity& e) override;
};

struct GemsFirstPurchaseStatus : Component {
    std::vector<int32_t> gemsOffersPurchased;
    void Save(SaveStream& s) override;
};

// Knows which packs of gems the player has had. A service of the account.
class GemsFirstPurchaseController : public EntityController {
public:
    void SetEntity(Entity& e) override;
    bool GemsOfferIsPurchased(int32_t offerId) const;
    // Tells which pack was bought for the first time.
    Stream<std::string> OnBought() const { return bought.Stream(); }

private:
    GemsFirstPurchaseStatus* status = nullptr;
    Subject<std::string> bought;
};

void RegisterPurchaseStatistics(Types& types);

}  // namespace dawn
