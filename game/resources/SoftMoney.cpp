/*
 * Ties the controller to the money component of its entity. SetEntity must come first, since the
 * other methods reach the money through status.
 */
#include "game/resources/SoftMoney.h"

#include "framework/core/TypeAlias.h"
#include "framework/entities/EntityRx.h"

namespace dawn {

void MoneyController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    status = &e.GetOrAddComponent<MoneyStatusComponent>();
    ServicesRegistry::Register(UntilDisabled(e), *this);
}

bool MoneyController::TrySpendMoney(float amount) {
    if (!CanSpend(amount)) return false;
    status->money = status->money - amount;
    return true;
}

}  // namespace dawn
