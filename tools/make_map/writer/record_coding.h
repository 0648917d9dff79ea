#pragma once

#include "make_map/writer/name_tables.h"

namespace mapmaker {

/** The fields of a record that its definition in the map names. */
void WriteRecord(tBytes& out, const tRecord& record, const tDefinition& definition, const tMap& map,
                 tNameTables& names);

}  // namespace mapmaker
