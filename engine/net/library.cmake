library(engine/net
  USES
    engine/system
    engine/tasks
  PACKAGES libcurl libmicrohttpd)
