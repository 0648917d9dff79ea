#pragma once

/** What the unit's model and maps decide about settings that nobody has chosen yet. */
struct tFirstSettings {
  bool clock24Hours = false;   // set when the kernel starts, by the model
  bool europeanUnits = false;  // set when the maps are known
};
inline tFirstSettings gFirstSettings;
