# It uses all other libraries of the game, without naming them.
library(game/app
  USES
    engine/host
  TEST_SHARDS 16)
