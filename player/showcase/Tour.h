#pragma once

#include <string>

namespace dawn {

class Host;
class ScreenPainter;

// Taps a widget or a thing in the world by its name. "Bolt>Gear" drags the one to the other.
void Touch(Host& host, const std::string& name);

// Goes through a running game as a file says, one step a line, and takes pictures on the way:
//
//     size 1920x1080
//     language ru
//     tap storeButton
//     tap 540 1200
//     press Rate us
//     type Wolves
//     hold 540 1200
//     drop
//     wait 2.5
//     pause 0.05
//     until closeButton
//     picture store.png
//     sizes window
//     read
//     give JokerRare 40
//     back
//     open Settings
//
// `press` finds a button by what it says, `hold` puts a finger down or moves it, `drop` lifts it, `back` is the key,
// `type` writes where the player has tapped, `open` needs no button, `until` waits for a widget, `sizes` prints those
// of one and of all below it; `read` prints the texts of all screens, and which buttons there are; `pause` says how
// long each touch is looked at, to see what moves; `#` begins a remark. Two numbers are a place in the picture. Raises
// an error for what it doesn't understand. As /dev/stdin, the file is a conversation.
void TakeTour(Host& host, ScreenPainter& painter, const std::string& file);

}  // namespace dawn
