# Every library of the project, lowest layer first. A folder may use only what stands above it here.

# engine: what the game expects of a 3D engine
library(engine/base)
library(engine/reactive USES engine/base)
library(engine/frame USES engine/reactive)
library(engine/tasks USES engine/frame)
library(engine/scene USES engine/frame)
library(engine/physics USES engine/scene)
library(engine/navigation USES engine/scene LIBS Recast Detour)
library(engine/text USES engine/base PACKAGES libpcre2-8)
library(engine/random USES engine/base)
library(engine/system USES engine/text PACKAGES libmd)
library(engine/content USES engine/tasks engine/system)
library(engine/motion USES engine/scene engine/tasks engine/system)
library(engine/graphics USES engine/motion engine/content engine/random PACKAGES SDL2_ttf)
library(engine/models USES engine/graphics)
library(engine/audio USES engine/scene engine/content)
library(engine/templates USES engine/scene engine/content)
library(engine/net USES engine/tasks engine/system PACKAGES libcurl libevent)
library(engine/services USES engine/net engine/content engine/system engine/random)
library(engine/input USES engine/scene)
library(engine/canvas USES engine/input engine/graphics engine/text)
library(engine/camera USES engine/input engine/physics)
library(engine/host USES engine/services engine/scene)

# the server that the game asks, at home in the program itself
library(gameserver/protocol USES engine/base)
library(gameserver USES gameserver/protocol engine/net engine/content engine/system engine/random)

# framework: the maker's libraries, on which the game stands
library(framework/core USES engine/tasks engine/scene engine/text engine/content engine/motion)
library(framework/input USES framework/core engine/input)
library(framework/camera USES framework/input engine/camera engine/motion)
library(framework/presentation USES framework/camera framework/ui)
library(framework/movement USES framework/presentation framework/time engine/navigation engine/physics TEST_USES engine/host)
library(framework/utilities USES framework/core)
library(framework/assets USES framework/core engine/templates engine/graphics)
library(framework/entities USES framework/assets)
library(framework/time USES framework/core engine/services engine/random)
library(framework/session USES framework/core engine/random engine/system)
library(framework/saves USES framework/session framework/entities framework/time engine/services)
library(framework/audio USES framework/assets engine/audio engine/motion engine/random)
library(framework/localization USES framework/core engine/graphics)
library(framework/clock USES framework/entities framework/time)
library(framework/scenarios USES framework/entities framework/time framework/session framework/ui framework/camera)
library(framework/ui USES framework/core framework/localization framework/assets framework/input engine/canvas TEST_USES engine/host)

# game: one folder a feature
library(game/numbers USES framework/core engine/content)
# what rewards and modules know of the hero cards, which stand on them
library(game/cards/interface USES game/numbers)
library(game/loading USES framework/assets engine/random)
library(game/analytics USES framework/time engine/services)
library(game/resources USES game/numbers game/analytics framework/entities framework/time framework/presentation)
library(game/modules USES game/resources game/cards/interface game/analytics framework/clock framework/ui framework/audio)
library(game/cards USES game/rewards)
library(game/rewards USES game/resources game/cards/interface)
library(game/chests USES game/rewards game/cards framework/session)
library(game/effects USES game/rewards framework/presentation TEST_USES engine/host)
library(game/account USES framework/saves framework/utilities game/resources)
library(game/modes USES game/loading framework/audio game/analytics framework/scenarios game/account game/rewards game/cards framework/presentation)

# the game as a whole: everything that it consists of
library(game/app USES framework/movement game/modes engine/host game/chests framework/clock engine/navigation game/effects)
# player: the desktop program
library(player/paint USES engine/models engine/camera engine/canvas PACKAGES sdl2 SDL2_ttf SDL2_image libpng)
library(player/showcase USES player/paint framework/camera engine/audio)
library(player/desktop USES player/paint engine/audio engine/host)
