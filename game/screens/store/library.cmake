library(game/screens/store
  REGISTERS StoreScreens
  USES
    game/inventory
    game/ministore
    game/offers
    game/quests
    game/screens/heroes
    game/subscriptions
    game/totems)
