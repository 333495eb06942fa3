/*
 * Ties animation callbacks to reactions. On start a reactor subscribes to the receiver on its own
 * object until it is destroyed, and compares what arrives with its context before it runs the
 * reaction.
 */
#include "framework/movement/AnimationReactors.h"

#include "engine/base/Fields.h"

namespace dawn {

void AnimationReaction::Run() const {
    if (gate) gate->Send(EmptyContextMessage());
    else Invoke(callback);
}

void AnimationReaction::Describe(Fields& fields) { FIELDS(callback, gate); }

void AnimationEventReactor::Describe(Fields& fields) {
    FIELDS(context);
    // Called directly, so callback and gate lie beside context and not in a nested object.
    reaction.Describe(fields);
}

void AnimationEventReactor::OnStart() {
    auto& receiver = Owner().GetOrAdd<AnimationsCallbackReceiver>();
    receiver.OnCallback().Subscribe(UntilDestroyed(), [this](const std::string& text) {
        if (text == context) reaction.Run();
    });
}

void AnimationAssetReactor::Entry::Describe(Fields& fields) {
    FIELDS(context);
    reaction.Describe(fields);
}

void AnimationAssetReactor::Describe(Fields& fields) { FIELDS(entries); }

void AnimationAssetReactor::OnStart() {
    auto& receiver = Owner().GetOrAdd<AnimationsCallbackReceiver>();
    receiver.OnAssetCallback().Subscribe(UntilDestroyed(), [this](const Handle<Mortal>& asset) {
        // Loops over a copy, as a reaction may change the entries.
        for (const Entry& entry : std::vector(entries)) {
            // An entry without a context must not answer to a null asset.
            if (entry.context && entry.context.Get() == asset.Get()) entry.reaction.Run();
        }
    });
}

}  // namespace dawn
