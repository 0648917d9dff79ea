#include <algorithm>

#include "core/geo/rounding.h"
#include "core/text/number_text.h"
#include "kernel/host/frame_buffer.h"
#include "sonar/dialogs/sonar_dialog.h"
#include "sonar/presets.h"
#include "sonar/sonar_manager.h"
#include "ui/toolkit/list_box.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/system_event.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"
#include "userdata/depth_range.h"

namespace {

enum { kList, kTitle };
constexpr int kAlongLeftEdge = 1;

constexpr tControlTemplate kControls[] = {
    {tControlKind::ListBox, kList, {25, 3, 90, 354}},
    {tControlKind::Title, kTitle, {}, "Depth Range", "", {}, kAlongLeftEdge},
};

constexpr tSize kSize{118, 360};

class tDepthRangeDialog : public tSonarDialog {
 public:
  explicit tDepthRangeDialog(const tWindowOrder& order)
      : tSonarDialog(order, tRect::At({0, kScreenHeight - kSize.height}, kSize)) {}

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    const tSonarRange range = LoadOfPreset(kSonarRange);
    const int span =
        RoundToInt32(depthMeasure.Shown(ShownLowerLimit(range.upperLimit, range.lowerLimit))) -
        RoundToInt32(depthMeasure.Shown(range.upperLimit));
    const std::span<const int> usual = DepthRanges(depthUnit);
    const int current = std::clamp(span, usual.front(), usual.back());
    std::vector<int> spans(usual.begin(), usual.end());
    if (const auto place = std::ranges::lower_bound(spans, current); *place != current) {
      spans.insert(place, current);
    }

    List().SetRowHeight(18);  // all the usual ones and another without scrolling
    // An automatic chart would leave at once a range that does not suit the bottom.
    const tReading depth = range.autoRange ? Sonar().GetDepth() : tReading();
    for (const int one : spans) {
      const bool suits =
          one == current || !depth.isValid || DepthFitsRange(depthMeasure.Stored(one), depth.value);
      const int row = List().AddItem(IntText(one), one, false, suits);
      if (one == current) List().SetSelection(row, true);
    }
    chosen = span;
    OnControlChanged(kList);
  }

  void OnControlChanged(int) override {
    const int row = List().Selection();
    if (row < 0 || !List().IsItemEnabled(row) || List().GetItemTag(row) == chosen) return;
    chosen = List().GetItemTag(row);
    ChangeOfPreset(kSonarRange, [&](tSonarRange& range) {
      range.upperLimit = 0;
      range.lowerLimit = RequestedLowerLimit(0, static_cast<float>(depthMeasure.Stored(chosen)));
      range.Mend();
    });
    System().PostEvent(kSonarSettingsEvent);
  }

 private:
  tListBox& List() const { return Control<tListBox>(kList); }
  void TakeEntries() override { CommitOfPreset(kSonarRange); }

  int chosen = 0;  // in the user's unit
};

}  // namespace

void AddDepthRangeDialog() { AddWindow<tDepthRangeDialog>(kDepthRangeDialog); }
