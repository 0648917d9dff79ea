#pragma once

#include "core/text/language.h"
#include "dialogs/nav/common/category_choice.h"
#include "map/search/records.h"

/** Where an exit leads, and the services at it. */
void OpenExitInfo(tWindow& parent, const tHighwayExit& exit, const tCategoryChoice& choice);

/** "Exit 12B", or "Mile 40" for one without a number. */
tString ExitText(const tString& number, const tString& mile);

/** As on its signs: "I-44", where older maps have "44 (Interstate)". */
tString HighwayText(const tMapSearchKey& highway, tLanguage language = gLanguage);
