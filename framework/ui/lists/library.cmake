library(framework/ui/lists
  REGISTERS Lists
  USES
    framework/ui/buttons
  TEST_USES framework/ui/testing)
