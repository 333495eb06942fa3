#pragma once

#include <string>

namespace dawn {

// Two programs would write over each other's saves. The first one has the folder for as long as it lives; others can
// ask it to come to the front.
class SingleCopy {
public:
    explicit SingleCopy(const std::string& folder);
    ~SingleCopy();
    SingleCopy(const SingleCopy&) = delete;

    bool IsFirst() const { return isFirst; }
    // Is for the first one, once it has a window: from then on it looks for calls.
    void ListenForCalls();
    static bool TakeCall();
    // Is for another one. Gives false when the first has no window to show.
    bool CallTheFirst() const;

private:
    int file;
    bool isFirst;
};

}  // namespace dawn
