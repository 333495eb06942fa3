library(game/purchases
  REGISTERS GamePurchases
  USES
    framework/purchases
    game/account
    game/ads
    game/chests)
