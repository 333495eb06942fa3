library(game/minigames/alchemy
  REGISTERS Alchemy
  USES
    framework/input
    framework/autopilot
    game/city
    game/effects
    game/quests)
