library(game/developer
  REGISTERS Developer
  USES
    game/account
    game/city
    game/events
    game/modes
    game/survivors)
