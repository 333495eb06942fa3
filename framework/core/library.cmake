library(framework/core
  REGISTERS ConfigAssets MessageRouting
  USES
    engine/content
    engine/motion
    engine/random
    engine/scene
    engine/tasks
    engine/text)
