#pragma once

#include <functional>

#include "core/ref.h"

class tWindow;
struct tOverlay;

/** "Gauge Setup": look, scale and zones of a dial or a slider, beside a live preview. It edits a
 *  copy of the box and hands that over after each change, under the opener's lock. */
void OpenGaugeSetup(const tRef<tWindow>& opener, const tOverlay& overlay,
                    std::function<void(const tOverlay&)> onChange);
