#include "radar/dialogs/radar_dialog.h"

#include "core/text/translate.h"
#include "kernel/host/frame_buffer.h"
#include "radar/picture/readouts.h"
#include "ui/toolkit/notices.h"

tRect tRadarDialog::AtLeftEdge(tSize size) {
  return tRect::At({0, (kScreenHeight - size.height) / 2}, size);
}

void tRadarDialog::TellThatNoRadarIsFound() {
  SetHidden(true);
  TellFirst(*this, {.text = kNoRadarText, .title = kNoRadarText, .button = Tr("Cancel")},
            [this] { Close(); });
}

void tRadarDialog::WarnFirst(const char* title, const char* warning) {
  SetHidden(true);
  AskFirst(
      *this,
      {.text = tString(warning) + "\n\nDo you wish to continue?",
       .title = title,
       .icon = kWarningIcon},
      [this] { SetHidden(false); }, [this] { Close(); });
}
