library(game/subscriptions
  REGISTERS Subscriptions
  USES
    game/battles/campaign
    game/city
    game/purchases
    game/survivors)
