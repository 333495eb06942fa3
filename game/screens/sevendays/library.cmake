library(game/screens/sevendays
  REGISTERS SevenDaysScreens
  USES
    game/screens/quests
    game/screens/store
    game/sevendays)
