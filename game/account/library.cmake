library(game/account
  REGISTERS Account
  USES
    framework/saves
    framework/utilities
    game/resources)
