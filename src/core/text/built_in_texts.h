#pragma once

#include <string_view>

#include "core/news.h"
#include "core/text/language.h"
#include "core/text/string.h"

/** The text's row in a language's table of assets/lang/; null when it has none. */
const tString* FindBuiltInText(std::string_view english, tLanguage language);

/** An English text that was looked for in vain. For the test bench's proofreader. */
tNews<std::string_view>& TranslationMissed();
