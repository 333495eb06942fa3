library(framework/audio
  REGISTERS AudioService
  USES
    engine/audio
    engine/motion
    engine/random
    framework/assets)
