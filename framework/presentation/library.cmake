library(framework/presentation
  REGISTERS Presentation
  USES
    framework/audio
    framework/camera
    framework/ui)
