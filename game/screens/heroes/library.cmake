library(game/screens/heroes
  REGISTERS HeroScreens
  USES
    game/offers
    game/raids
    game/screens/city
    game/truck)
