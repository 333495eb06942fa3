library(game/inventory
  REGISTERS Inventory
  USES
    game/cards
    game/modules
    game/quests
    game/rewards
    game/totems)
