library(engine/text
  USES
    engine/base
  PACKAGES libpcre2-8)
