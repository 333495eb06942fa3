library(game/ads
  REGISTERS Ads
  USES
    framework/entities
    framework/session
    game/analytics
  TEST_USES engine/host)
