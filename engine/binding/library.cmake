library(engine/binding
  REGISTERS Binding
  USES engine/canvas)
