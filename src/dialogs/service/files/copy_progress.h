#pragma once

#include <cstdint>
#include <functional>

#include "core/text/string.h"

class tWindow;

/** "Copying...", which the user can't leave, for a copy that the card watcher has begun. When that
 *  has ended, it closes and tells how, under the opener's lock. */
void ShowCopyProgress(tWindow& opener, const tString& name, std::int32_t copyId,
                      std::function<void(bool isCopied)> onEnd);
