#pragma once

#include "framework/localization/LocalizableText.h"

namespace dawn {

// What a price, a trade or a video would bring at this moment. Whoever takes something from the player asks before he
// does, and takes nothing for nothing:
//
//     if (!reward->Brings().OrSayWhyNot() || !price.TrySpend(context)) return false;
//
// Buttons ask by themselves: a PriceButton what its PriceInfo::WithGain says, an AdsButton the handler of its video, a
// PurchaseButton the product. Screens can say why there is nothing, or less, before anybody taps.
class Gain {
public:
    enum class Share { Nothing, Part, All };

    Gain() = default;  // all that was promised
    // `why` is a text of content. Several features have the same reasons, see content/texts/gains.txt: "{gain.full}".
    static Gain Nothing(const char* why, const TokenList& tokens = {});
    static Gain Part(const char* howMuch, const TokenList& tokens = {});

    Share HowMuch() const { return share; }
    bool IsNothing() const { return share == Share::Nothing; }
    // Why it is not all. Empty where it is.
    const std::string& Why() const { return why; }
    // Whether there is something. If not, the player is told why.
    bool OrSayWhyNot() const;

    // What several things bring together: nothing only when none of them brings anything.
    Gain operator+(const Gain& other) const;

private:
    Gain(Share share, std::string why) : share(share), why(std::move(why)) {}

    Share share = Share::All;
    std::string why;
};

}  // namespace dawn
