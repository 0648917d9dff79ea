#pragma once

/** What the unit's model and maps decide about settings that nobody has chosen yet. */
struct tFirstSettings {
  bool clock24Hours = false;
  bool europeanUnits = false;
};

tFirstSettings FirstSettings();
/** When the kernel starts, by the model. */
void BeginWith24Hours(bool on);
/** When the maps are known. */
void BeginWithEuropeanUnits(bool on);
