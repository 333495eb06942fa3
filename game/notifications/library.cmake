library(game/notifications
  REGISTERS Notifications
  USES
    framework/session
    game/chests
    game/modes)
