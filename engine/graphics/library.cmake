library(engine/graphics
  REGISTERS Graphics
  USES
    engine/content
    engine/motion
    engine/random
  PACKAGES SDL2_ttf)
