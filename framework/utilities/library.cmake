library(framework/utilities
  REGISTERS Utilities
  USES
    framework/core)
