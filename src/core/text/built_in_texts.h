#pragma once

#include <string_view>

#include "core/text/language.h"
#include "core/text/string.h"

/** The text's row in a language's table of assets/lang/; null when it has none. */
const tString* FindBuiltInText(std::string_view english, tLanguage language);
