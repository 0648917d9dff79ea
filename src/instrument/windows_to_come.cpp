#include "instrument/windows_to_come.h"

#include "core/text/translate.h"
#include "ui/toolkit/blank_page.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"

namespace {

struct tRow {
  tWindowKey key;
  const char* title;
};

// clang-format off
constexpr tRow kPages[] = {
};

constexpr tRow kDialogs[] = {
    {kFlasherOptionsDialog, "Flasher Options"},
    {kDgpsStatusDialog, "DGPS Status"},
    {kPowerSavingDialog, "Power Saving"},
    {kRadarFeaturesDialog, "Radar Features"},
};
// clang-format on

constexpr tRect kDialogPlace{160, 120, 639, 479};

}  // namespace

void AddWindowsToCome() {
  for (const tRow& row : kPages) {
    if (!HasWindow(row.key)) AddBlankWindow(row.key, row.title);
  }
  for (const tRow& row : kDialogs) {
    if (HasWindow(row.key)) continue;
    AddWindow(row.key, [&row](const tWindowOrder& order) -> tRef<tWindow> {
      tWindowOrder inMiddle = order;
      inMiddle.place = kDialogPlace;
      return MakeRef<tBlankPage>(inMiddle, Tr(row.title, order.language));
    });
  }
}
