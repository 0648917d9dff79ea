#include "ui/toolkit/system.h"

namespace {
tSystem gQuietSystem;
tSystem* gSystem = &gQuietSystem;
}  // namespace

tSystem& System() { return *gSystem; }
void SetSystem(tSystem* system) { gSystem = system ? system : &gQuietSystem; }
