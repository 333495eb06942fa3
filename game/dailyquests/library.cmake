library(game/dailyquests
  REGISTERS DailyQuests
  USES
    game/city
    game/quests)
