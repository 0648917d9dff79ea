#pragma once

#include <functional>

#include "core/text/string.h"
#include "nav/store_error.h"

class tWindow;

/** The message boxes that many screens show. Texts are in the user's language already. The owner may
 *  have closed; it lives, and the callbacks run under its lock. */

void ShowError(tWindow& owner, const tString& text);

/** "Notice". With 0 it waits for a key. */
void ShowNote(tWindow& owner, const tString& text, int closeAfterMs = 0);

/** "Warning", with Yes and No, and No to begin with. */
void AskFirst(tWindow& owner, const tString& question, std::function<void()> onYes);

/** An entry will not do: "Change" and EXIT lead back to it. */
void AskToCorrect(tWindow& owner, const tString& complaint, std::function<void()> onCancel);

/** Hands on what a request to the map search returned. When no answer will come, the user is told. */
bool CheckAsked(tWindow& owner, bool isAsked);

/** True for kStored. Anything else is told to the user. */
bool CheckStored(tWindow& owner, tStoreResult result, tStoredItem item);
