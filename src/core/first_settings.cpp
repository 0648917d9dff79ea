#include "core/first_settings.h"

#include <atomic>

namespace {
std::atomic<bool> clock24Hours = false, europeanUnits = false;
}  // namespace

tFirstSettings FirstSettings() { return {clock24Hours, europeanUnits}; }
void BeginWith24Hours(bool on) { clock24Hours = on; }
void BeginWithEuropeanUnits(bool on) { europeanUnits = on; }
