#include "game/screens/shell/RateScreens.h"

#include "engine/base/Fields.h"
#include "engine/system/Device.h"
#include "framework/localization/LocalizableText.h"

namespace dawn {

void RateScreen::OnShow(IRateAppController& controller) {
    asking = &controller;
    for (size_t i = 0; i < stars.size(); ++i) {
        stars[i]->Clicks().Subscribe(showing, [this, i] {
            rating = static_cast<int>(i) + 1;
            Hide();
        });
    }
}

void RateScreen::OnHide() {
    if (const auto asked = std::exchange(asking, nullptr)) asked->OnRateResolved(rating);
}

void RateScreen::Describe(Fields& fields) { FIELD(stars, AtLeast(5)); }

void RateFeedbackScreen::OnShow(IRateAppController& controller) {
    asking = &controller;
    gaveFeedback = false;
    discordButton->Owner().SetActive(!controller.Discord().empty());
    discordButton->Clicks().Subscribe(showing, [this, &controller] {
        gaveFeedback = true;
        Device::Get().openLink(controller.Discord());
    });
    mailButton->Clicks().Subscribe(showing, [this, &controller] {
        gaveFeedback = true;
        Device::Get().copyToClipboard(controller.Email());
        mailButton->SetText(LocalizableText{"{rate.mailCopied}"}.Localize());
    });
}

void RateFeedbackScreen::OnHide() {
    if (const auto asked = std::exchange(asking, nullptr)) asked->OnFeedbackResolved(gaveFeedback);
}

void RateFeedbackScreen::Describe(Fields& fields) { FIELDS(discordButton, mailButton); }

}  // namespace dawn
