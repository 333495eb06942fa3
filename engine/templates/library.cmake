library(engine/templates
  REGISTERS Templates
  USES
    engine/content
    engine/scene)
