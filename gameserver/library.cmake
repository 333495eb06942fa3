library(gameserver
  USES
    engine/content
    engine/net
    engine/random
    engine/system
    engine/workers
    gameserver/protocol
  PACKAGES sqlite3 icu-i18n)
