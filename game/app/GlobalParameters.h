#pragma once

namespace dawn {

class EventParameters;

// What analytics know of the player with most events: his city, his balance, how long he has played, his heroes.
// Adds nothing before a game runs.
void FillInGlobalParameters(EventParameters& parameters);

}  // namespace dawn
