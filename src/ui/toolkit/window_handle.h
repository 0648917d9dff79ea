#pragma once

#include "core/ref.h"

class tWindow;

/** Keeps a registered window on the screen. The shell has one in the record of each page and popup;
 *  when the last copy goes, the window has ended: it hears no more keys and events. References
 *  (tRef) may keep the object itself for longer. */
class tWindowHandle {
 public:
  tWindowHandle() = default;

  tWindow* Get() const;
  tWindow* operator->() const { return Get(); }
  tRef<tWindow> Window() const;
  explicit operator bool() const { return static_cast<bool>(shared); }
  bool operator==(const tWindowHandle& other) const { return shared == other.shared; }

 private:
  friend class tWindowManager;
  explicit tWindowHandle(const tRef<tWindow>& window);
  tSharedHandle shared;
};
