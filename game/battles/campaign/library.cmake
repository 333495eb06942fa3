library(game/battles/campaign
  REGISTERS BattleCampaign
  USES
    game/battles/scene
    game/city)
