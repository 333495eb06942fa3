library(framework/input
  REGISTERS Input
  USES
    engine/input
    framework/core)
