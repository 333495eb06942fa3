library(gameserver/protocol
  USES
    engine/base)
