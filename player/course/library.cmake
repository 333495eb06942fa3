library(player/course
  USES
    game/app)
