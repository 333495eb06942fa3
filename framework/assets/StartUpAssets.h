#pragma once

#include <string>

#include "engine/content/Loads.h"
#include "framework/core/SequenceSSM.h"

// What start-up does about content, as steps of a sequence.
namespace dawn {

// Forgets downloads that nobody used for 12 days.
StackState ClearOldCacheState();

// Fetches all content of that label which is not there yet. When nothing comes for `timeout` seconds, or it fails, the
// player is asked to try again; the sequence goes on only with the content.
StackState DownloadAddressablesState(std::string label, double timeout);

// Tells that a download has begun.
struct RemoteDownloadMessage {
    LoadHandle handle;
};

}  // namespace dawn
