library(game/screens/store
  REGISTERS StoreScreens
  USES
    game/quests
    game/screens/heroes)
