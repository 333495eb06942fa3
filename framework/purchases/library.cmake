library(framework/purchases
  REGISTERS Purchases
  USES
    engine/services
    framework/entities
    framework/session
    framework/ui
  TEST_USES engine/host)
