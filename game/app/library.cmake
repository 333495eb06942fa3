library(game/app)
