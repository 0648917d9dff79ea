#pragma once

#include "make_map/writer/name_tables.h"

namespace mapmaker {

/** The table of sections with all their blocks behind it, to lie `at` that offset from the base.
 *  Tells `names` where the listed records have come to lie. */
tBytes SectionTable(const tMap& map, tNameTables& names, size_t at);

}  // namespace mapmaker
