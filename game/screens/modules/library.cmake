library(game/screens/modules
  REGISTERS ModuleScreens
  USES
    game/cards
    game/city
    game/minigames/alchemy
    game/moduleskins
    game/narrative
    game/quests
    game/screens/city
    game/screens/clans
    game/screens/rewards
    game/screens/totems
    game/subscriptions
    game/survivors
    game/ui
  TEST_USES engine/host)
