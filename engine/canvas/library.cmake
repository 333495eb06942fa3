library(engine/canvas
  REGISTERS Canvas
  USES
    engine/graphics
    engine/input
    engine/text)
