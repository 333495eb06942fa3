library(player/paint
  USES
    engine/camera
    engine/canvas
    engine/models
    engine/models/figures
    engine/models/ground
    engine/workers
    framework/ui
  PACKAGES sdl2 SDL2_ttf SDL2_image libpng)
