#include "account/login/LoginAccessControllerMultiplexer.h"
