library(game/screens/heroes
  REGISTERS HeroScreens
  USES
    game/offers
    game/screens/city)
