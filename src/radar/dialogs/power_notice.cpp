#include "core/text/translate.h"
#include "radar/dialogs/radar_dialog.h"
#include "radar/radar_manager.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/window_factory.h"

namespace {

/** PWR has been held for a second. It never shows itself: it only owns the box. */
class tRadarPowerNotice : public tRadarDialog {
 public:
  explicit tRadarPowerNotice(const tWindowOrder& order)
      : tRadarDialog(order, AtLeftEdge({119, 92})) {}

  void Open() override {
    SetHidden(true);
    const tString holdOn = "Continue holding down the PWR key to turn off unit.\n\n";
    const tRadarState state = Radar().GetState();
    const auto leave = [this] { Close(); };
    if (state != tRadarState::Standby && state != tRadarState::Transmitting) {
      return TellFirst(
          *this, {.text = holdOn + "Radar not ready for transmit.", .title = "Radar not ready"},
          leave);
    }
    const bool starts = state == tRadarState::Standby;
    const auto change = [this, starts] {
      Radar().SetTransmitting(starts);
      Close();
    };
    AskFirst(*this,
             {.text = holdOn + (starts ? "Start radar transmit?" : "Put radar in standby?"),
              .title = "Warning",
              .icon = kWarningIcon,
              .beginsWithYes = !starts},
             change, leave);
  }
};

}  // namespace

void AddRadarPowerNotice() { AddWindow<tRadarPowerNotice>(kRadarPowerDialog); }
