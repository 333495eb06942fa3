library(game/purchases
  REGISTERS GamePurchases
  USES
    framework/purchases
    framework/ui/popups
    game/account
    game/ads
    game/chests)
