#include "framework/ui/values/TimerText.h"

#include "engine/base/Fields.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Timing.h"
#include "framework/localization/Tokens.h"
#include "framework/localization/UnitWords.h"

namespace dawn {

void TimerText::SetTimer(std::shared_ptr<const ITimer> timer) {
    following.Renew();
    Count(std::move(timer));
}

void TimerText::Follow(Lifetime& life, Callback<std::shared_ptr<const ITimer>()> current) {
    SetTimer(current());
    life.Add(Frame::Get().On(FrameStep::Update).Subscribe(following, [this, current] {
        if (auto now = current(); now != counted) Count(std::move(now));
    }));
}

void TimerText::RemoveTimer(bool clearText) {
    following.Renew();
    counting.Renew();
    counted = nullptr;
    left = {};
    if (clearText) SetText("");
}

void TimerText::Count(std::shared_ptr<const ITimer> timer) {
    counted = std::move(timer);
    counting.Renew();
    left = {};
    if (!counted) return SetText("");
    const double period = counted->TimeLeft() > TimeSpan::FromHours(3) ? 30 : 1;
    NowAndEvery(period).Subscribe(counting, [this] { SetTime(counted->TimeLeft()); });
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
