library(engine/services
  USES
    engine/content
    engine/net
    engine/random
    engine/system)
