#pragma once

#include "engine/reactive/Property.h"
#include "framework/entities/EntityController.h"

namespace dawn {

struct MoneyStatusComponent : Component {
    Property<float> money;
    void Save(SaveStream& s) override { s(money); }
};

// The money of the game's first versions, a plain number. Games that have some keep it; nothing is sold for it.
class MoneyController : public EntityController {
public:
    void SetEntity(Entity& e) override;

    const Property<float>& Money() const { return status->money; }
    int MoneyLeftInt() const { return static_cast<int>(status->money.Get()); }
    void AddMoney(float amount) { status->money = std::max(0.0f, status->money + amount); }
    bool CanSpend(float amount) const { return amount <= status->money; }
    // False, taking nothing, when there is too little.
    bool TrySpendMoney(float amount);

private:
    MoneyStatusComponent* status = nullptr;
};

}  // namespace dawn
