#pragma once

#include <string>

#include "make_map/writer/bytes.h"

/** What both formats write in the same way. */
namespace chartmaker {

using mapmaker::tBytes;

/** What ISO 8859-1 lacks becomes a plain letter ("Lodz"), or a question mark. */
std::string Latin1(std::string_view utf8);

/** Without a length or an end mark. */
tBytes& AddCharacters(tBytes& bytes, std::string_view characters);
/** NaN is written as no value. */
tBytes& AddFloat(tBytes& bytes, double value);
/** In metres, with x brought back from beyond the 180th meridian. */
tBytes& AddPlace(tBytes& bytes, mapmaker::tPoint place, int32_t bias = 0);
tBytes& AddBounds(tBytes& bytes, const mapmaker::tBox& box, int32_t bias = 0);

/** Of a depth, never on the deep side. */
int64_t TenthsOf(double metres);
/** The same in words: "4.5". */
std::string MetresText(double metres);

}  // namespace chartmaker
