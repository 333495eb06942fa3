library(game/screens/events
  REGISTERS EventScreens
  USES
    game/events
    game/screens/city
    game/screens/modules
    game/screens/rewards
    game/screens/store
    game/ui)
