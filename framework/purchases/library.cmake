library(framework/purchases
  REGISTERS Purchases
  USES
    engine/services
    framework/entities
    framework/session
    framework/ui
    framework/ui/popups
  TEST_USES engine/host)
