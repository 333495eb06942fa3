library(game/minigames/alchemy
  REGISTERS Alchemy
  USES
    framework/autopilot
    game/city
    game/effects
    game/quests)
