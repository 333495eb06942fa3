library(engine/workers)
