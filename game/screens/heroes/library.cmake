library(game/screens/heroes
  REGISTERS HeroScreens
  USES
    game/raids
    game/screens/city)
