library(gameserver/protocol
  USES
    engine/base
    engine/net
    engine/system)
