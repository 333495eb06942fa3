library(framework/daynight
  REGISTERS DayNight
  USES
    framework/clock
    framework/movement)
