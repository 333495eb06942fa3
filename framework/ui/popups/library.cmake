library(framework/ui/popups
  REGISTERS Popups
  USES
    framework/ui
    framework/ui/skins)
