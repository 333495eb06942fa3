library(game/ads
  REGISTERS Ads
  USES
    framework/entities
    framework/purchases
    framework/session
    game/analytics
  TEST_USES engine/host)
