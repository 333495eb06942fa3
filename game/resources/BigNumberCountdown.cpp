/*
 * Builds a tween that counts a label from one amount to another. Both ends are read from the
 * context once, when the sequence is built, and pass through int, so they must fit that range.
 */
#include "game/resources/BigNumberCountdown.h"

#include "engine/canvas/Graphic.h"

namespace dawn {

void BigNumberCountdownTweenComponent::HandleSequence(Sequence& sequence, const SequenceStep& step, float startTime,
                                                      const IContext& context) const {
    const int from = fromGetter.GetContext(context).AsInt();
    const int to = toGetter.GetContext(context).AsInt();
    // Holds its own copy of the handle, so it doesn't depend on this component when the tween
    // runs.
    auto show = [text = text](int number) {
        if (text) text->SetText(BigNumber(number).ToString());
    };
    Place(To([from] { return from; }, show, to, duration), sequence, step, startTime);
}

void BigNumberCountdownTweenComponent::Describe(Fields& fields) {
    TweenComponent::Describe(fields);
    FIELD(text, Required());
    FIELDS(fromGetter, toGetter);
}

}  // namespace dawn
