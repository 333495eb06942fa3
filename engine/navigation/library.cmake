library(engine/navigation
  REGISTERS Navigation
  USES
    engine/scene
    engine/workers
  LIBS Recast Detour)
