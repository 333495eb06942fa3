library(framework/ui/lists
  REGISTERS Lists
  USES
    framework/ui/buttons)
