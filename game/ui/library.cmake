library(game/ui
  REGISTERS GameUi
  USES
    framework/audio
    framework/ui/buttons
    framework/ui/lists
    framework/ui/motions
    framework/ui/popups
    framework/ui/skins
    framework/ui/values
    game/ads
    game/resources
  TEST_USES
    engine/host
    engine/models)
