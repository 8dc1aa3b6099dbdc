/*
 * Defines the static server address, which starts out as `WEB_HOST`.
 */
#include "services/online.h"

std::string Online::webHost = WEB_HOST;
