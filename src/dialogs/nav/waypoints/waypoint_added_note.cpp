#include "dialogs/nav/waypoints/waypoint_added_note.h"

#include "core/text/translate.h"
#include "dialogs/nav/common/new_waypoint.h"
#include "ui/toolkit/message_box.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/window_factory.h"

namespace {

class tWaypointAddedNote : public tMessageBox {
 public:
  explicit tWaypointAddedNote(const tWindowOrder& order)
      : tMessageBox(order, {.title = Tr("Notice"),
                            .text = Tr("Waypoint Added"),
                            .icon = kNoticeIcon,
                            .closeAfterMs = kGlanceMs,
                            .reportsExit = false}) {}

  bool GivesWayTo(int keyCode) const override {
    return keyCode != kWptKey && tMessageBox::GivesWayTo(keyCode);
  }
  void HandleKey(int code) override {
    if (code == kWptKey) isWptDown = true;
    if (code != KeyUp(kWptKey) || !isWptDown) return tMessageBox::HandleKey(code);
    Close();
    QuickSaveWaypoint(*this);
  }

 private:
  bool isWptDown = false;
};

}  // namespace

void AddWaypointAddedNote() { AddWindow<tWaypointAddedNote>(kWaypointAddedNote); }
