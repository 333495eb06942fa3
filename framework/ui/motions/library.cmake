library(framework/ui/motions
  REGISTERS Motions
  USES
    framework/ui)
