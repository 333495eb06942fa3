library(game/subscriptions
  REGISTERS Subscriptions
  USES
    game/city
    game/purchases
    game/survivors)
