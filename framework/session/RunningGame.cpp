/*
 * Ties sequences to the life of the running game: Run starts one, and the end of that life cancels
 * it.
 */
#include "framework/session/RunningGame.h"

#include "engine/frame/Frame.h"

namespace dawn {

RunningGame& RunningGame::Get() { return Frame::Get().Own<RunningGame>(); }

void RunningGame::Run(StackStates steps, SequenceSSM::Callback callback) {
    if (life.HasEnded()) return;
    const auto sequence = std::make_shared<SequenceSSM>();
    // Held weakly, since the sequence's callback holds this subscription: a shared pointer here
    // would close a circle that keeps both alive.
    const Subscription stopping([weak = std::weak_ptr(sequence)] {
        const auto stopped = weak.lock();
        if (!stopped) return;
        // Emptied before Cancel, so that cancelling can't reach the caller's callback.
        stopped->SetCallback({});
        stopped->Cancel();
    });
    sequence->SetCallback([stopping, callback = std::move(callback)](IStackStateMachine& machine) {
        stopping.End();
        if (callback) callback(machine);
    });
    life.Add(stopping);
    sequence->PushStates(std::move(steps));
    sequence->Start();
}

}  // namespace dawn
