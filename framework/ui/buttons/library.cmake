library(framework/ui/buttons
  REGISTERS Buttons
  USES
    framework/ui)
