#pragma once

#include "make_chart/writer/nv2_records.h"

namespace chartmaker {

/** Places of a class's attribute list; the first is the highest bit. */
using tAttributeMask = uint64_t;

/** Those of a feature's attributes that its class can store. */
tAttributeMask MaskOf(const tFeature& feature);
/** What the mask names and the feature lacks is stored as not available. `dspcnt` is taken as the
 *  bytes that it is. */
tBytes AttributeValues(const tFeature& feature, tAttributeMask mask, tTextPool& texts);

}  // namespace chartmaker
