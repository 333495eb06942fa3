library(framework/camera
  REGISTERS Cameras
  USES
    engine/camera
    engine/motion
    framework/input)
