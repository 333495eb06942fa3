library(framework/camera
  REGISTERS Cameras
  USES
    engine/camera
    engine/canvas
    engine/motion
    framework/input)
