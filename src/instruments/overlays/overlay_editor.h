#pragma once

#include <optional>
#include <vector>

#include "instruments/overlays/overlay.h"

struct tShownOverlays;

/** How screens change the boxes of the page under them. Each change is seen and stored at once.
 *  When the shell has put other pages there meanwhile, there are no boxes and nothing changes. */
class tOverlayEditor {
 public:
  /** For the page whose menu was built last. */
  tOverlayEditor();

  /** Nothing when that page had no boxes. */
  std::optional<int> Slot() const { return slot; }
  /** The page's place on the screen, but for a status bar. */
  tRect Place() const;
  /** As they were last drawn. */
  std::vector<tOverlay> Overlays() const;
  std::optional<tOverlay> At(int index) const;

  void Add(const tOverlay& overlay);
  void RemoveAt(int index);
  /** All boxes that show a reading. */
  void Remove(const tDeviceDataIdent& item);
  void Store(int index, tOverlay overlay);
  /** While a box is moved it is seen whatever its size, and the others make room. */
  void SetMoved(std::optional<int> index);
  /** Into the flash. */
  void Finish();

 private:
  template <class F>
  void With(F work) const;
  template <class F>
  void Change(F change);

  std::optional<int> slot;
};

/** Whether what a box or a panel shows is this reading. "Any source" is the same as each. */
bool IsSameItem(const tDeviceDataIdent& shown, const tDeviceDataIdent& item);
