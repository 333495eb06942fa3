library(game/ui
  REGISTERS GameUi
  USES
    framework/audio
    framework/ui
    game/ads
    game/resources
  TEST_USES engine/host)
