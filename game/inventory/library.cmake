library(game/inventory
  REGISTERS Inventory
  USES
    framework/autopilot
    game/cards
    game/modules
    game/quests
    game/rewards
    game/totems)
