library(game/screens/developer
  REGISTERS DeveloperScreens
  USES
    engine/canvas
    engine/models
    engine/models/figures
    engine/navigation
    game/battles/scene
    game/cards
    game/clans
    game/developer
    game/minigames/alchemy
    game/modules
    game/offers
    game/rating
    game/roguelite
    game/totems
    game/ui)
