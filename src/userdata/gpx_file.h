#pragma once

#include "core/text/xml_reader.h"
#include "userdata/user_data_file.h"

/** Reads what other programs write: waypoints, routes and tracks of a GPX file, or the waypoints of
 *  a LOC file. kLoaded or kFileDamaged; only with kLoaded the data are set. `leftOut` counts what
 * has no position, and what is more than the store could ever hold. Tracks of more points than a
 * trail can have become several trails. */
tLoadResult ReadGpxFile(tXmlReader::tRead read, std::int64_t size, tUserData& data,
                        tUserDataCount& leftOut, const tProgress& progress = {});
