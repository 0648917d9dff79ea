#pragma once

#include <initializer_list>
#include <string_view>

#include "core/text/language.h"
#include "core/text/string.h"

/** What the user shall read goes through here: the English text of the source, in his language.
 *
 *      title = Tr("Depth");
 *      text = Tr("%s Group is disabled", {name});  // the %s in their order
 *      letter = Tr("N##north");                    // "##..." tells it from other N and isn't shown
 *
 *  The translations stand in assets/lang/; new ones are added with scripts/add_texts, all languages
 *  at once. A text without one shows in English. A language file of the skin may replace the
 *  English text or the translation. */
tString Tr(std::string_view english, tLanguage language = gLanguage);
tString Tr(std::string_view english, std::initializer_list<tString> parts);

enum class tDirection { North, South, East, West, Up, Down, Left, Right };
/** The one letter that stands for a direction in positions and entry fields. */
tUnit DirectionLetter(tDirection direction, tLanguage language = gLanguage);
