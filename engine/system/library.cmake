library(engine/system
  USES
    engine/text
  PACKAGES libmd hogweed)
