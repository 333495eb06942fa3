library(game/account
  REGISTERS Account
  USES
    framework/saves
    framework/legacy
    game/resources)
