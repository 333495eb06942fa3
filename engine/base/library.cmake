library(engine/base)
