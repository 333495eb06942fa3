#pragma once

#include "game/modules/PropertyTables.h"
#include "game/numbers/ProgressiveValues.h"

// Curves of prices and sizes in the cities of events.
namespace dawn {

// Y * (1 + (-1) ^ Z * (Amp * Fade ^ (Z - 1))) * Base * (ModMin + ModAdd * (1 - X / LimX) ^ Pow) ^ (X - 1)
struct BadassProgressiveValue {
    float base = 0, modMin = 1, modAdd = 0, limX = 1, pow = 1, amp = 0, fade = 1;
    VariableSettings xSettings;
    bool useY = false;
    VariableSettings ySettings, zSettings;
    bool round = false;

    BigNumber Get(int level) const;
    void Describe(Fields& fields);
};
class BadassProgressiveValueAsset : public ProgressiveValueAssetOf<BadassProgressiveValue> {};

struct SelectableProgressiveValue {
    bool isEventFormula = false;
    CommonProgressiveValue value;
    BadassProgressiveValue eventValue;

    BigNumber Get(int level) const { return isEventFormula ? eventValue.Get(level) : value.Get(level); }
    void Describe(Fields& fields);
};

// What a piece of equipment costs.
class EventCostInfo : public ICostInfo {
public:
    Currency resource = Currency::EventCash;
    Handle<BadassProgressiveValueAsset> progression;
    SingleCurrencyInstance Get(int level) const override;
    void Describe(Fields& fields) override;
};

}  // namespace dawn
