#pragma once

#include <string>
#include <string_view>

/** "$GPGLL,4916.45,N,12311.12,W*71": the '$', an address, fields, a '*' and the exclusive or of what
 *  stands between the two signs, in capital hexadecimal digits. On the wire a line end follows. */

/** With or without the line end. A sentence without a checksum is not good. */
bool NmeaChecksumValid(std::string_view sentence);
/** Makes the sentence ready for the wire, line end included. */
void NmeaAppendChecksum(std::string& sentence);
