#pragma once

namespace dawn {

class Types;

// One for each folder of the interface. The game calls all of them by itself.
void RegisterUi(Types& types);
void RegisterButtons(Types& types);
void RegisterLists(Types& types);
void RegisterMotions(Types& types);
void RegisterPopups(Types& types);
void RegisterSkins(Types& types);
void RegisterValues(Types& types);

// Registers all of them, for programs that show screens without a game.
inline void RegisterWholeUi(Types& types) {
    for (auto* folder :
         {RegisterUi, RegisterButtons, RegisterLists, RegisterMotions, RegisterPopups, RegisterSkins, RegisterValues}) {
        folder(types);
    }
}

}  // namespace dawn
