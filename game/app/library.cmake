# It uses all other libraries of the game, without naming them.
library(game/app
  USES
    engine/host
  TEST_SHARDS 16)

# docs/features.md writes a small feature from top to bottom. FeaturePageTest builds it as it stands there.
set(page ${CMAKE_SOURCE_DIR}/docs/features.md)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${page})
file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/generated)
execute_process(COMMAND awk -f ${CMAKE_SOURCE_DIR}/game/app/tests/ExampleOfPage.awk ${page}
    OUTPUT_FILE ${CMAKE_BINARY_DIR}/generated/Bell.inc COMMAND_ERROR_IS_FATAL ANY)
target_include_directories(game_app_tests PRIVATE ${CMAKE_BINARY_DIR}/generated)
