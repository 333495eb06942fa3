#pragma once

#include "framework/presentation/TweenConstructor.h"
#include "game/numbers/BigNumber.h"

namespace dawn {

class Label;

// A step of designers' animations: a label counts from one amount to another.
class BigNumberCountdownTweenComponent : public TweenComponent {
public:
    Handle<Label> text;
    ContextGetter<BigNumber> fromGetter, toGetter;

    void HandleSequence(Sequence& sequence, const SequenceStep& step, float startTime,
                        const IContext& context) const override;
    void Describe(Fields& fields) override;
};

}  // namespace dawn
