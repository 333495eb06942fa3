library(player/course
  USES
    game/app
  TEST_USES
    player/paint
  TEST_SHARDS 3)
