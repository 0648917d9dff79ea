#pragma once

#include "bench/outing/outing.h"

/** That of the command "outing"; ends the script before there is one. */
tOuting& Outing();
