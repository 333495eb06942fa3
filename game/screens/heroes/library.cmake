library(game/screens/heroes
  REGISTERS HeroScreens
  USES
    game/screens/city)
