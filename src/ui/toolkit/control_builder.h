#pragma once

#include "core/ref.h"
#include "ui/toolkit/control.h"
#include "ui/toolkit/control_template.h"

/** The control that a template describes; null for a title. Throws std::bad_alloc when memory is
 *  short. */
tRef<tControl> MakeControl(const tControlTemplate& row, tScreenPoint windowCorner);
