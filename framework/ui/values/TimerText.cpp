#include "framework/ui/values/TimerText.h"

#include "engine/base/Fields.h"
#include "engine/frame/Timing.h"
#include "framework/localization/Tokens.h"
#include "framework/localization/UnitWords.h"

namespace dawn {

void TimerText::SetTimer(std::shared_ptr<const ITimer> timer) {
    RemoveTimer(true);
    if (!timer) return;
    const double period = timer->TimeLeft() > TimeSpan::FromHours(3) ? 30 : 1;
    NowAndEvery(period).Subscribe(counting, [this, timer] { SetTime(timer->TimeLeft()); });
}

void TimerText::RemoveTimer(bool clearText) {
    counting.Renew();
    left = {};
    if (clearText) SetText("");
}

void TimerText::SetTime(TimeSpan time, bool insertSecondSectionIfZero, bool shortFormat) {
    left = std::max(time, TimeSpan());
    const std::string text = TwoSectionsTime(*left, insertSecondSectionIfZero, shortFormat);
    SetText(pattern.IsEmpty() ? text : pattern.Localize({Tokens::Time(text)}));
}

void TimerText::Describe(Fields& fields) {
    Label::Describe(fields);
    FIELDS(pattern);
}

}  // namespace dawn
