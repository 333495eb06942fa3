library(game/screens/store
  REGISTERS StoreScreens
  USES
    game/offers
    game/quests
    game/screens/heroes
    game/subscriptions
    game/totems)
