library(game/ministore
  REGISTERS MiniStore
  USES
    framework/autopilot
    framework/purchases
    game/battles/campaign
    game/chests
    game/events
    game/inventory
    game/purchases
    game/ui)
