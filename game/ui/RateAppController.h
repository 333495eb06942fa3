#pragma once

#include <string>

namespace dawn {

// Whoever asks the player what he thinks of the game. It is what both screens are shown with.
class IRateAppController {
public:
    virtual ~IRateAppController() = default;
    virtual void OnRateResolved(int rating) = 0;  // 0 when the player gave no rating
    virtual void OnFeedbackResolved(bool gaveFeedback) = 0;
    virtual std::string Discord() const = 0;  // a link
    virtual std::string Email() const = 0;
};

}  // namespace dawn
