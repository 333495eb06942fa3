#pragma once

#include <memory>
#include <vector>

#include "engine/base/Enums.h"
#include "engine/base/Fields.h"
#include "engine/content/Asset.h"
#include "game/numbers/BigNumber.h"

// Values that change with time, put together from small parts. A rival in a table of events is one:
//
//     auto curve = std::make_shared<SequenceFunctionBoostConfig>(base, 3600, 600);  // after an hour he is ten minutes
//     ahead curve->next = base; FunctionsProcessor({table}).Evaluate(*curve, seconds)
//
// Parts are not changed once they are put together, and may be shared.
namespace dawn {

class SaveStream;
class FunctionsProcessor;

class IFunctionConfig {
public:
    virtual ~IFunctionConfig() = default;
    virtual BigNumber Evaluate(const FunctionsProcessor& all, int time) const = 0;
};
using FunctionConfig = std::shared_ptr<const IFunctionConfig>;

struct LinearFunctionConfig : IFunctionConfig {
    LinearFunctionConfig(float slope, BigNumber constValue) : slope(slope), constValue(constValue) {}
    const float slope;
    const BigNumber constValue;
    BigNumber Evaluate(const FunctionsProcessor&, int time) const override;
};

// Gives the logarithm of another function, and 1 where that is nothing.
struct LogFunctionConfig : IFunctionConfig {
    LogFunctionConfig(FunctionConfig function, int baseValue) : function(std::move(function)), baseValue(baseValue) {}
    const FunctionConfig function;
    const int baseValue;
    BigNumber Evaluate(const FunctionsProcessor& all, int time) const override;
};

// Steps: each value counts from its time on, and the first also before.
class TableFunctionConfig : public Asset, public IFunctionConfig {
public:
    struct TableFuncData {
        int time = 0;
        BigNumber value;
        void Describe(Fields& fields);
    };
    std::vector<TableFuncData> tableData;
    BigNumber Evaluate(const FunctionsProcessor&, int time) const override;
    void Describe(Fields& fields) override;
};

struct IntervalsFunctionConfig : IFunctionConfig {
    struct Element {
        FunctionConfig function;
        int from = 0, to = 0;  // both included
        BigNumber delta;
    };
    std::vector<Element> intervals;  // the first that fits counts
    BigNumber Evaluate(const FunctionsProcessor& all, int time) const override;
};

// Stands for a function that the processor was given, by its index.
struct FunctionByIndexConfig : IFunctionConfig {
    explicit FunctionByIndexConfig(int functionIndex) : functionIndex(functionIndex) {}
    const int functionIndex;
    BigNumber Evaluate(const FunctionsProcessor& all, int time) const override;
};

// Holds for a while; before and after that the next one counts.
struct SequenceFunctionConfig : IFunctionConfig {
    SequenceFunctionConfig(FunctionConfig mainFunction, int startTime, int duration)
        : mainFunction(std::move(mainFunction)), startTime(startTime), duration(duration) {}
    const FunctionConfig mainFunction;
    const int startTime, duration;
    FunctionConfig next;
    BigNumber Evaluate(const FunctionsProcessor& all, int time) const override;
};
// Jumps ahead by its duration. Those that follow it see the later time.
struct SequenceFunctionBoostConfig : SequenceFunctionConfig {
    using SequenceFunctionConfig::SequenceFunctionConfig;
    BigNumber Evaluate(const FunctionsProcessor& all, int time) const override;
};
// Stands still for its duration, which does not count for those that follow it.
struct SequenceFunctionFreezeConfig : SequenceFunctionConfig {
    using SequenceFunctionConfig::SequenceFunctionConfig;
    BigNumber Evaluate(const FunctionsProcessor& all, int time) const override;
};

#define MODIFY_TYPES(X) X(Multiply, 0) X(Add, 1)
NAMED_ENUM(ModifyType, int32_t, MODIFY_TYPES)
struct ModifyFunctionConfig : IFunctionConfig {
    ModifyFunctionConfig(FunctionConfig baseFunction, ModifyType modifyType, FunctionConfig modifyFunction)
        : baseFunction(std::move(baseFunction)), modifyType(modifyType), modifyFunction(std::move(modifyFunction)) {}
    const FunctionConfig baseFunction;
    const ModifyType modifyType;
    const FunctionConfig modifyFunction;
    BigNumber Evaluate(const FunctionsProcessor& all, int time) const override;
};

class FunctionsProcessor {
public:
    explicit FunctionsProcessor(std::vector<const IFunctionConfig*> functions = {}) : functions(std::move(functions)) {}
    BigNumber Evaluate(const IFunctionConfig& function, int time) const { return function.Evaluate(*this, time); }
    const IFunctionConfig& At(int index) const { return *functions.at(static_cast<size_t>(index)); }

private:
    std::vector<const IFunctionConfig*> functions;
};

// Saves the function as bytes. Logarithms and tables have no such form.
void SaveFunction(SaveStream& s, FunctionConfig& function);

}  // namespace dawn
