library(framework/movement
  REGISTERS Movement
  USES
    engine/models
    engine/models/figures
    engine/navigation
    engine/physics
    framework/presentation
    framework/time
  TEST_USES engine/host)
