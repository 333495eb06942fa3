library(framework/clock
  REGISTERS Clock
  USES
    framework/entities
    framework/time)
