library(player/desktop
  USES
    engine/audio
    engine/host
    framework/audio
    player/paint
  PACKAGES dbus-1 x11)
