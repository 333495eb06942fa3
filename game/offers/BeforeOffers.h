#pragma once

namespace dawn {

// Something that the player has to see first: offers wait until he has.
class IBeforeOffers {
public:
    virtual ~IBeforeOffers() = default;
    virtual bool NeedShowPopup() const = 0;
};

}  // namespace dawn
