#include "ui/shell/menus/software_information.h"

#include "core/text/translate.h"
#include "kernel/host/device_model.h"
#include "ui/shell/menus/menu_item_window.h"
#include "ui/shell/software_version.h"
#include "ui/toolkit/notices.h"

void ShowSoftwareInformation(tMenuItemWindow& item) {
  const tSoftwareVersion& is = kSoftwareVersion;
  const std::string number =
      std::to_string(is.major) + '.' + std::to_string(is.minor) + '.' + std::to_string(is.revision);
  const tString text = tString(GetProgramBaseName()) + "\n" + Tr("Version") + " " +
                       tString(number) + "\n" + kBuildLabel + is.build + "\n\n" +
                       Tr("Points of interest: the map card in use.");
  ShowNote(item, text, kUntilKey, Tr("Software Information"));
}
