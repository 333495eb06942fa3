library(engine/camera
  REGISTERS Camera
  USES
    engine/input
    engine/physics)
