#pragma once

#include <optional>
#include <vector>

#include "core/byte_array.h"
#include "core/unit_settings.h"
#include "instruments/overlays/overlay.h"

/** The boxes of one slot (overlay_slots.h), in the order in which they are placed and drawn. */
struct tOverlaySet {
  static constexpr int kRecord = 84;
  static constexpr int kMostOverlays = 99;

  int slot = 0;
  std::vector<tOverlay> overlays;
  /** The record as it was when the set was last loaded or saved; nothing when there was none. */
  std::optional<tByteArray> stored;
  /** Those of the gauges' scales. */
  tUnitSettings units = kUnitSettings.Load();
  /** What comes from the GPS, while the user has hidden that: kept behind the others until he shows it. */
  std::vector<tOverlay> hidden = {};

  /** False for more than a record can hold. */
  bool FitsIntoRecord() const;
  /** Somebody else has written the slot since: a file was loaded, or the settings were reset. */
  bool IsOutdated() const;
};

/** What is stored, else the boxes that a new unit has there. Scales follow a change of the user's units.
 *  While the GPS is hidden, all that comes from it is put aside. */
tOverlaySet LoadOverlayArray(int slot);

/** Writes the record unless it would stay the same. False when the store refuses it. */
bool SaveOverlayArray(tOverlaySet& set);

/** For what an older version has stored. At the start, before a page loads its boxes. */
void UpdateStoredOverlays();

/** Into the flash now, with the screen options that framed boxes go by. */
void CommitOverlayArray(int slot);
