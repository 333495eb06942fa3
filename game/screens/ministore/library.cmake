library(game/screens/ministore
  REGISTERS MiniStoreScreens
  USES
    framework/purchases
    framework/scenarios
    game/ministore
    game/screens/store
    game/ui)
