library(game/clickables
  REGISTERS Clickables
  USES
    engine/physics
    game/modules
    game/resources)
