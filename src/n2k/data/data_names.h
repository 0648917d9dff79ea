#pragma once

#include "core/text/language.h"
#include "services/sensors/data_value.h"

/** What readings are called. A name has up to three pieces: which kind ("Oil"), what ("Pressure")
 *  and which one ("PORT"); the last depends on how many engines and tanks the boat has. For any
 *  task, as catalogue.h. */

/** "Engine RPM : PORT", abbreviated "RPM (P)"; or the caption that the user gave it. */
tString GetDataDisplayName(const tDataValue& value, bool abbreviated = false);
tString GetDataDisplayName(const tDataIdent& item, bool abbreviated = false);
/** "Engine RPM", whichever of them it is. */
tString GetDataKindName(const tDataIdent& item, tLanguage language = gLanguage);
tString GetDataHelpText(const tDataIdent& item);

/** "Water ", abbreviated ":WTR"; empty for a type without kinds. English in every language. */
tString GetModifierText(const tDataIdent& item, bool abbreviated = false);
/** The last modifier of a type that has a word of its own. */
int LastNamedModifier(int type);
/** " : PORT", abbreviated " (P)"; the number of a numbered sensor; mostly empty. */
tString GetInstanceLabel(const tDataIdent& item, bool abbreviated = false);

/** "Gray Water" */
const char* FluidName(int fluid);
/** "Engine Room"; null for a number that is no place of a temperature sensor. */
const char* TemperaturePlaceName(int place);
