/*
 * Counts a timer down in a label. Follow asks its source on each frame update and hands the timer
 * to Count, which rewrites the text only when the timer or its finish has changed or the next look
 * is due.
 */
#include "framework/ui/values/TimerText.h"

#include "engine/base/Fields.h"
#include "engine/frame/Frame.h"
#include "framework/localization/Tokens.h"
#include "framework/localization/UnitWords.h"

namespace dawn {

void TimerText::Follow(Lifetime& life, Callback<std::shared_ptr<const ITimer>()> current) {
    following.Renew();
    counted = nullptr;
    Clear();
    Count(current());
    life.Add(Frame::Get().On(FrameStep::Update).Subscribe(following, [this, current] { Count(current()); }));
}

void TimerText::Count(std::shared_ptr<const ITimer> timer) {
    const double now = Frame::Get().UnscaledTime();
    if (!timer) {
        // Clears once, when a timer has just gone, and not again in each frame without one.
        if (std::exchange(counted, nullptr)) Clear();
        return;
    }
    if (timer != counted || timer->FinishTime() != finish) {
        // Chosen anew only when the timer or its finish changes: one begun with four hours left
        // keeps its 30 s step below three hours too.
        period = timer->TimeLeft() > TimeSpan::FromHours(3) ? 30 : 1;
        finish = timer->FinishTime();
        counted = std::move(timer);
    } else if (now < nextLook) {
        return;
    }
    nextLook = now + period;
    SetTime(counted->TimeLeft());
}

void TimerText::Clear() {
    left = {};
    SetText("");
}

void TimerText::SetTime(TimeSpan time, bool insertSecondSectionIfZero, bool shortFormat) {
    // A timer that is over reads as zero, not as a negative time.
    left = std::max(time, TimeSpan());
    const std::string text = TwoSectionsTime(*left, insertSecondSectionIfZero, shortFormat);
    SetText(pattern.IsEmpty() ? text : pattern.Localize({Tokens::Time(text)}));
}

void TimerText::Describe(Fields& fields) {
    Label::Describe(fields);
    FIELDS(pattern);
}

}  // namespace dawn
