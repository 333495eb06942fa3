library(game/screens/developer
  REGISTERS DeveloperScreens
  USES
    engine/canvas
    game/cards
    game/developer
    game/ui)
