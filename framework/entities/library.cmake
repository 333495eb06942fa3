library(framework/entities
  REGISTERS Entities
  USES
    framework/assets)
