# What tests of screens share. It may use all of the interface.
library(framework/ui/testing
  USES
    engine/host
    engine/models
    engine/models/figures
    engine/models/ground
    framework/ui/lists
    framework/ui/motions
    framework/ui/popups
    framework/ui/values)
