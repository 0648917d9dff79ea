#pragma once

#include <cstdint>

#include "core/text/unit.h"

/** Letter case and the order in which names are sorted. */

tUnit LowerCase(tUnit unit);
tUnit UpperCase(tUnit unit);

/** Small sorts first. Capital and small letters weigh the same; accented ones come after their base
 *  letter, or weigh as much as it when folded. */
std::uint16_t CollationWeight(tUnit unit, bool folded);

/** The characters before and after one in sorting order, to spin a letter of a name. */
tUnit NextCollationUnit(tUnit unit);
tUnit PrevCollationUnit(tUnit unit);
