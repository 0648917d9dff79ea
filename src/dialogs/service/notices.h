#pragma once

#include <functional>

#include "core/text/string.h"

class tWindow;

// Boxes with titles of their own, beside those of dialogs/nav/common/boxes.h. Texts are shown as they are.

/** Goes by itself. */
void TellNews(tWindow& owner, const tString& title, const tString& text, int ms = 5000);
/** "No" has the focus, and EXIT says the same. */
void AskYesOrNo(tWindow& owner, const tString& title, const tString& text,
                std::function<void(bool yes)> onAnswer);
