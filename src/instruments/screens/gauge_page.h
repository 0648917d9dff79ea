#pragma once

#include <functional>

#include "instruments/overlays/overlay.h"
#include "ui/toolkit/window.h"
#include "ui/toolkit/window_names.h"

/** What the pages of "Gauge Setup" have in common. They work on the overlay itself, which their
 *  container owns, and tell it of each change; then all of them show it. */
class tGaugePage : public tWindow {
 public:
  struct tWork {
    tRef<tWindow> container;
    tOverlay& overlay;
    std::function<void()> onChange;
  };

  void OnControlChanged(int id) final {
    if (Take(id)) onChange();
  }

 protected:
  tGaugePage(const tWork& work, const tWindowKey& key)
      : tWindow(work.container, key, tSize{241, 346}),
        overlay(work.overlay),
        dial(work.overlay.dial),
        onChange(work.onChange) {}

  /** Puts what a control says into the overlay; false while it says nothing yet. */
  virtual bool Take(int id) = 0;
  bool IsDial() const { return overlay.style == tOverlayStyle::Dial; }

  tOverlay& overlay;
  tDialInfo& dial;

 private:
  const std::function<void()> onChange;
};

tRef<tWindow> MakeThemesPage(const tGaugePage::tWork& work);
tRef<tWindow> MakeTextPage(const tGaugePage::tWork& work);
/** These two are not for clocks and compasses. */
tRef<tWindow> MakeMinMaxPage(const tGaugePage::tWork& work);
tRef<tWindow> MakeThresholdsPage(const tGaugePage::tWork& work);
