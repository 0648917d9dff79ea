#include "dialogs/service/files/free_storage.h"

#include "core/geo/rounding.h"
#include "ui/toolkit/percent_bar.h"
#include "ui/toolkit/window.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"
#include "userdata/data_storage_proxy.h"

namespace {

using enum tControlKind;

enum { kUsed, kEmpty, kFull };
constexpr tControlTemplate kControls[] = {
    {PercentBar, kUsed, {24, 24, 249, 57}, "Storage Used"},
    {Label, kEmpty, {24, 88, 57, 25}, "Empty"},
    {Label, kFull, {208, 88, 65, 25}, "Full", "", {}, 2},
};

class tStorageWindow : public tWindow {
 public:
  explicit tStorageWindow(const tWindowOrder& order) : tWindow(order, tSize{297, 129}) {}

  void BuildControls() override { CreateControls(kControls); }
  void Open() override {
    const double fill = tDataStorageProxy()->GetStorageFill();
    Control<tPercentBar>(kUsed).SetValue(RoundToInt32(fill * 100));
  }
};

}  // namespace

void AddFreeStorage() { AddWindow<tStorageWindow>(kFreeStorageDialog); }
