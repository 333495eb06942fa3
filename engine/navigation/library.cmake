library(engine/navigation
  REGISTERS Navigation
  USES
    engine/scene
  LIBS Recast Detour)
