/*
 * Works out values that change over time, from small functions that can be nested in one another.
 * Each gets a time and either answers itself or passes the time on, perhaps shifted, to an inner
 * function; the processor goes along so that functions can be found by index. The second half
 * turns such a tree into bytes and back: a kind, its fields, then its inner functions in the same
 * way. One code path serves both directions, so the order of fields is the format.
 */
#include "game/events/ValueFunctions.h"

#include <cmath>

#include "engine/text/Format.h"
#include "framework/core/SaveStream.h"

namespace dawn {

BigNumber LinearFunctionConfig::Evaluate(const FunctionsProcessor&, int time) const {
    return BigNumber(slope * static_cast<float>(time)) + constValue;
}

BigNumber LogFunctionConfig::Evaluate(const FunctionsProcessor& all, int time) const {
    const BigNumber value = function->Evaluate(all, time);
    // A logarithm needs a positive number; zero and less give 1 instead.
    if (value <= 0) return 1;
    // Dividing two natural logarithms changes the base: 1000 with base 10 gives 3.
    return static_cast<float>(std::log(static_cast<double>(value.AsFloat())) /
                              std::log(static_cast<double>(baseValue)));
}

BigNumber TableFunctionConfig::Evaluate(const FunctionsProcessor&, int time) const {
    if (tableData.empty()) throw InvalidOperation("a table without rows has no value");
    const TableFuncData* row = &tableData.front();
    // The value moves in steps, without blending between rows. With rows 0: 5 and 60: 20, time 59
    // gives 5 and time 60 gives 20. The last row that fits wins, so rows must be sorted by time;
    // before the first one, its value holds.
    for (const TableFuncData& next : tableData) {
        if (next.time <= time) row = &next;
    }
    return row->value;
}

BigNumber IntervalsFunctionConfig::Evaluate(const FunctionsProcessor& all, int time) const {
    for (const Element& one : intervals) {
        // Both ends belong to the interval, and the earlier one wins a shared end: of 0 to 10 and
        // 10 to 20, time 10 goes to the first. A time in no interval throws.
        if (one.from <= time && time <= one.to) return one.function->Evaluate(all, time) + one.delta;
    }
    throw ArgumentError("time", Format("Time:{0} out of range", time));
}

BigNumber FunctionByIndexConfig::Evaluate(const FunctionsProcessor& all, int time) const {
    // The function found must not lead back to this index, or the evaluation would not end.
    return all.At(functionIndex).Evaluate(all, time);
}

BigNumber SequenceFunctionConfig::Evaluate(const FunctionsProcessor& all, int time) const {
    // Outside the window, before it as well as after, the next function answers.
    return (startTime <= time && time < startTime + duration ? mainFunction : next)->Evaluate(all, time);
}
BigNumber SequenceFunctionBoostConfig::Evaluate(const FunctionsProcessor& all, int time) const {
    // From the start on, the next function is read ahead of time. With start 100 and duration 50,
    // time 100 already gives its value for 150.
    return time < startTime ? mainFunction->Evaluate(all, time) : next->Evaluate(all, time + duration);
}
BigNumber SequenceFunctionFreezeConfig::Evaluate(const FunctionsProcessor& all, int time) const {
    // Holds the value of the start through the pause, then lets the next function run late. With
    // start 100 and duration 50, time 120 reads main at 100, and time 150 reads next at 100.
    if (time < startTime + duration) return mainFunction->Evaluate(all, std::min(time, startTime));
    return next->Evaluate(all, time - duration);
}

BigNumber ModifyFunctionConfig::Evaluate(const FunctionsProcessor& all, int time) const {
    const BigNumber base = baseFunction->Evaluate(all, time), modifier = modifyFunction->Evaluate(all, time);
    return modifyType == ModifyType::Multiply ? base * modifier : base + modifier;
}

void TableFunctionConfig::TableFuncData::Describe(Fields& fields) { FIELDS(time, value); }
void TableFunctionConfig::Describe(Fields& fields) { FIELD(tableData, AtLeast(1)); }

// ---- as bytes ----

namespace {

// These numbers go into saves, so new kinds belong at the end.
enum class Kind : uint8_t { Element, Intervals, Modify, Linear, ByIndex, Sequence, Freeze, Boost };

// A dynamic_cast also accepts derived classes, so a kind derived from another has to be tested
// before it. Keep Freeze and Boost ahead of Sequence.
Kind KindOf(const IFunctionConfig* function) {
    if (dynamic_cast<const IntervalsFunctionConfig*>(function)) return Kind::Intervals;
    if (dynamic_cast<const ModifyFunctionConfig*>(function)) return Kind::Modify;
    if (dynamic_cast<const LinearFunctionConfig*>(function)) return Kind::Linear;
    if (dynamic_cast<const FunctionByIndexConfig*>(function)) return Kind::ByIndex;
    if (dynamic_cast<const SequenceFunctionFreezeConfig*>(function)) return Kind::Freeze;
    if (dynamic_cast<const SequenceFunctionBoostConfig*>(function)) return Kind::Boost;
    if (dynamic_cast<const SequenceFunctionConfig*>(function)) return Kind::Sequence;
    // Functions of a log or a table have no branch above and end here, as does a null pointer.
    throw SerializationError("such a function has no saved form");
}

template <class T>
void SaveSequence(SaveStream& s, FunctionConfig& function) {
    const auto* known = static_cast<const T*>(function.get());
    // While loading there is no known function, and these defaults are overwritten by the stream.
    int start = known ? known->startTime : 0, duration = known ? known->duration : 0;
    FunctionConfig main = known ? known->mainFunction : nullptr, next = known ? known->next : nullptr;
    s(start, duration);
    SaveFunction(s, main);
    SaveFunction(s, next);
    if (!s.IsLoading()) return;
    auto loaded = std::make_shared<T>(main, start, duration);
    // The constructor takes no next function, so it is set afterwards.
    loaded->next = next;
    function = loaded;
}

void SaveIntervals(SaveStream& s, FunctionConfig& function) {
    const auto* known = static_cast<const IntervalsFunctionConfig*>(function.get());
    auto all = std::make_shared<IntervalsFunctionConfig>();
    // Works on a copy, so the elements of the original, which may be shared, stay untouched.
    if (known) all->intervals = known->intervals;
    s.List<uint8_t>(all->intervals, [&s](IntervalsFunctionConfig::Element& one) {
        auto kind = Kind::Element;
        // Ends are stored in 16 bits and must lie between 0 and 65535; 70000 would come back as
        // 4464.
        auto from = static_cast<uint16_t>(one.from), to = static_cast<uint16_t>(one.to);
        s(kind, from, to, one.delta);
        one.from = from;
        one.to = to;
        SaveFunction(s, one.function);
    });
    function = all;
}

}  // namespace

void SaveFunction(SaveStream& s, FunctionConfig& function) {
    Kind kind = s.IsLoading() ? Kind::Element : KindOf(function.get());
    s(kind);
    // Makes every "known" below null while loading, so no branch casts an old function of another
    // kind.
    if (s.IsLoading()) function = nullptr;
    switch (kind) {
        case Kind::Intervals: return SaveIntervals(s, function);
        case Kind::Modify: {
            const auto* known = static_cast<const ModifyFunctionConfig*>(function.get());
            auto type = known ? known->modifyType : ModifyType::Multiply;
            FunctionConfig base = known ? known->baseFunction : nullptr,
                           modifier = known ? known->modifyFunction : nullptr;
            s.Byte(type);
            SaveFunction(s, base);
            SaveFunction(s, modifier);
            // Runs when saving too: the caller's pointer then gets an equal new object.
            function = std::make_shared<ModifyFunctionConfig>(base, type, modifier);
            return;
        }
        case Kind::Linear: {
            const auto* known = static_cast<const LinearFunctionConfig*>(function.get());
            float slope = known ? known->slope : 0;
            BigNumber constant = known ? known->constValue : BigNumber();
            s(slope, constant);
            function = std::make_shared<LinearFunctionConfig>(slope, constant);
            return;
        }
        case Kind::ByIndex: {
            const auto* known = static_cast<const FunctionByIndexConfig*>(function.get());
            int index = known ? known->functionIndex : 0;
            s(index);
            function = std::make_shared<FunctionByIndexConfig>(index);
            return;
        }
        case Kind::Sequence: return SaveSequence<SequenceFunctionConfig>(s, function);
        case Kind::Freeze: return SaveSequence<SequenceFunctionFreezeConfig>(s, function);
        case Kind::Boost: return SaveSequence<SequenceFunctionBoostConfig>(s, function);
        // An element is part of an intervals function and not one by itself, so it fails like an
        // unknown number.
        case Kind::Element: break;
    }
    throw SerializationError("no function has that number");
}

}  // namespace dawn
