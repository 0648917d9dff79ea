#include "instruments/screens/data_information.h"

#include "core/text/translate.h"
#include "instruments/gauges/dial_defaults.h"
#include "instruments/overlays/overlay_editor.h"
#include "instruments/overlays/overlay_sources.h"
#include "instruments/screens/box_steps.h"
#include "instruments/screens/gauge_setup.h"
#include "kernel/host/device_model.h"
#include "kernel/host/frame_buffer.h"
#include "n2k/data/catalogue.h"
#include "n2k/data/data_names.h"
#include "n2k/devices/bus_data.h"
#include "services/eventgen/event_generator.h"
#include "ui/toolkit/check_box.h"
#include "ui/toolkit/drop_down_list.h"
#include "ui/toolkit/name_entry.h"
#include "ui/toolkit/popup.h"
#include "ui/toolkit/window_names.h"

namespace {

using enum tControlKind;

enum {
  kRemove,
  kMove,
  kSize,
  kResize,
  kStyle,
  kGaugeSetup,
  kCaption,
  kShowCaption,
  kHide,
  kDescriptionGroup,
  kDescription,
  kOverlayGroup,
  kTitle
};
constexpr tControlTemplate kControls[] = {
    {GroupBox, kDescriptionGroup, {8, 32, 377, 105}, "Data Description: "},
    {Label, kDescription, {20, 56, 353, 69}},
    {GroupBox, kOverlayGroup, {8, 140, 377, 185}, "Overlay Setup"},
    {PushButton, kRemove, {20, 168, 177, 33}, "Remove", "", {kRemove, kSize, kRemove, kMove}},
    {PushButton, kMove, {204, 168, 173, 33}, "Move", "", {kMove, kResize, kRemove, kMove}},
    {DropDownList,
     kSize,
     {20, 204, 177, 53},
     "Overlay Size",
     "",
     {kRemove, kStyle, kSize, kResize}},
    {PushButton,
     kResize,
     {204, 223, 173, 33},
     "Change Size",
     "",
     {kMove, kGaugeSetup, kSize, kResize}},
    {DropDownList,
     kStyle,
     {20, 260, 177, 53},
     "Overlay Style",
     "",
     {kSize, kCaption, kStyle, kGaugeSetup}},
    {PushButton,
     kGaugeSetup,
     {204, 280, 173, 33},
     "Gauge Setup",
     "",
     {kResize, kShowCaption, kStyle, kGaugeSetup}},
    {NameEntry,
     kCaption,
     {12, 328, 181, 53},
     "Caption",
     "",
     {kStyle, kHide, kCaption, kShowCaption}},
    {CheckBox,
     kShowCaption,
     {204, 360, 181, 21},
     "Show Caption",
     "",
     {kGaugeSetup, kHide, kCaption, kShowCaption}},
    {CheckBox,
     kHide,
     {12, 396, 189, 21},
     "Hide When Invalid",
     "",
     {kCaption, kHide, kHide, kShowCaption}},
    {Title, kTitle, {}, "Data Information"},
};

/** Its two panels share the boxes out between them. */
constexpr int kTwoFrequenciesSlot = 11;
constexpr int kLongestCaption = 30;

/** Description and caption of a reading. */
class tDataInformation : public tWindow {
 public:
  tDataInformation(const tRef<tWindow>& opener, const tDeviceDataIdent& item)
      : tWindow(opener, kDataInformationDialog, tSize{397, 433}), item(item) {}

  void BuildControls() override {
    CreateControls(kControls);
    const tString name = GetDataDisplayName(GetDataValue(item));
    SetTitle(Tr("%s: %s", {GetTitle(), name}));
    Control(kDescription).SetLabel(GetDataHelpText(item.data));
    Caption().SetFormat(kLongestCaption);
    Caption().SetText(name);
    Caption().SetEnabled(item.device.deviceclass == tDeviceClass::N2kDevice &&
                         item.device.name != tN2kName::Any());
    for (const int id : {kCaption, kShowCaption}) {
      Control(id).SetVisible(GetModelGpsOption() != tGpsOption::BuiltIn);
    }
  }

  /** Without a box the caption moves up into its place. */
  void Open() override {
    const int up = Control(kOverlayGroup).GetRect().top - Control(kCaption).GetRect().top;
    for (const int id : {kOverlayGroup, kRemove, kMove, kSize, kResize, kStyle, kGaugeSetup,
                         kShowCaption, kHide}) {
      Control(id).SetVisible(false);
    }
    Control(kCaption).MoveBy(0, up);
  }

  void OnControlChanged(int id) override {
    if (id != kCaption || Caption().IsEditing()) return;
    // A name that was only looked at stays the unit's own, and follows the language.
    if (Caption().GetText() != GetDataDisplayName(GetDataValue(item))) {
      SetValueCaption(item, Caption().GetText());
    }
    Caption().SetText(GetDataDisplayName(GetDataValue(item)));
  }

  void TakeEntries() override { BusData()->devices.Save(); }  // with the captions

 private:
  tNameEntry& Caption() const { return Control<tNameEntry>(kCaption); }

  const tDeviceDataIdent item;
};

/** The same with all that concerns its box. The page's box is the one that counts: each change
 *  begins with what is there now. */
class tDataBoxSettingsWindow : public tDataInformation {
 public:
  tDataBoxSettingsWindow(const tRef<tWindow>& opener, const tOverlayEditor& editor, int index,
                         const tOverlay& box)
      : tDataInformation(opener, FollowPosition(box.source)), editor(editor), index(index) {
    events = {kBlinkEvent};
  }

  void Open() override {
    const auto box = editor.At(index);
    if (!box) return Close();
    const int type = box->source.data.datatype;
    for (const char* style : {"Digital", "Analog Gauge"}) List(kStyle).AddItem(Tr(style));
    if (GetUnitClass(type) != tUnitClass::TimeOfDay) List(kStyle).AddItem(Tr("Analog Slider"));
    List(kStyle).SetEnabled(!box->IsTrimTabs());
    List(kStyle).SetVisible(DialKindOf(type, false) != tDialKind::Unfit);
    Control(kMove).SetEnabled(editor.Slot() != kTwoFrequenciesSlot);
    ShowBox(*box);
  }

  void OnControlChanged(int id) override {
    tDataInformation::OnControlChanged(id);
    if (id == kSize) ChooseSize();
    if (id == kStyle) ChooseStyle();
    if (id == kCaption && !Control(kCaption).IsEditing()) {
      Change([](tOverlay& box) { box.Set(tOverlay::kUserCaption, false); });
    }
    if (id == kShowCaption || id == kHide) {
      const auto flag = id == kHide ? tOverlay::kHideWhenInvalid : tOverlay::kShowCaption;
      Change([&](tOverlay& box) { box.Set(flag, Control<tCheckBox>(id).IsChecked()); });
    }
  }

  void OnControlActivated(int id) override {
    if (id == kMove || id == kResize) BeginMode(id);
    if (id == kRemove) {
      Close();
      editor.RemoveAt(index);
      Parent()->Refresh();
    }
    if (const auto box = editor.At(index); box && id == kGaugeSetup) {
      OpenGaugeSetup(tRef<tWindow>(this), *box, [this](const tOverlay& edited) {
        Change([&](tOverlay& box) { box = edited; });
      });
    }
  }

  void OnUp(bool pressed) override { mode ? Step(0, -1, pressed) : tWindow::OnUp(pressed); }
  void OnDown(bool pressed) override { mode ? Step(0, 1, pressed) : tWindow::OnDown(pressed); }
  void OnLeft(bool pressed) override { mode ? Step(-1, 0, pressed) : tWindow::OnLeft(pressed); }
  void OnRight(bool pressed) override { mode ? Step(1, 0, pressed) : tWindow::OnRight(pressed); }
  void OnEnt(bool pressed) override { mode ? EndOnRelease(pressed) : tWindow::OnEnt(pressed); }
  void OnExit(bool pressed) override { mode ? EndOnRelease(pressed) : tWindow::OnExit(pressed); }

  void OnHide() override { EndMode(); }

  void Draw() override {
    if (!mode) return tWindow::Draw();
    const auto box = editor.At(index);
    if (box && EventGenerator().listeners.BlinkPhase()) DrawMarks(box->Rect());
  }

 private:
  tDropDownList& List(int id) const { return Control<tDropDownList>(id); }

  void Change(const std::function<void(tOverlay&)>& change) {
    auto box = editor.At(index);
    if (!box) return;
    change(*box);
    editor.Store(index, *box);
    ShowBox(*box);
    Parent()->Refresh();
  }

  void ShowBox(const tOverlay& box) {
    // While the list is dropped down, "Custom" stays in it: EXIT may bring it back.
    if (!List(kSize).IsEditing()) {
      List(kSize).Clear();
      const auto last = box.size == tOverlaySize::Custom ? box.size : tOverlaySize::Enormous;
      for (int size = 0; size <= static_cast<int>(last); ++size) {
        List(kSize).AddItem(Tr(MeasuresOf(static_cast<tOverlaySize>(size)).name));
      }
      List(kSize).SetSelection(static_cast<int>(box.size));
    }
    List(kStyle).SetSelection(box.IsGauge() ? static_cast<int>(box.style) : 0);
    for (const int id : {kResize, kGaugeSetup}) Control(id).SetVisible(box.IsGauge());
    Control<tCheckBox>(kShowCaption).SetChecked(box.Has(tOverlay::kShowCaption));
    Control<tCheckBox>(kHide).SetChecked(box.Has(tOverlay::kHideWhenInvalid));
  }

  /** The page follows the selection of a dropped list, and each choice starts from the box as it was
   *  before: looking at the others costs a gauge neither its settings nor its size. */
  void Choose(int list, const std::function<void(tOverlay&, int choice)>& take) {
    if (!beforeChoice) beforeChoice = editor.At(index);
    Change([&](tOverlay& box) {
      box = beforeChoice.value_or(box);
      if (List(list).GetSelection() >= 0) take(box, List(list).GetSelection());
    });
    if (!List(list).IsEditing()) beforeChoice.reset();
  }

  void ChooseSize() {
    Choose(kSize, [](tOverlay& box, int size) { box.size = static_cast<tOverlaySize>(size); });
  }

  void ChooseStyle() {
    Choose(kStyle, [](tOverlay& box, int choice) {
      const auto style = static_cast<tOverlayStyle>(choice);
      if (style == box.style) return;
      if (box.size == tOverlaySize::Custom) box.size = tOverlaySize::Small;
      box.SetStyle(style);
    });
  }

  void BeginMode(int which) {
    mode = which;
    editor.SetMoved(index);
    if (which == kResize) {
      Change([](tOverlay& box) {
        const tSize size = box.GaugeSize();
        box.size = tOverlaySize::Custom;
        box.width = size.width;
        box.height = size.height;
      });
    }
    Parent()->SetHidden(true);
  }

  void EndOnRelease(bool pressed) {
    if (!pressed) EndMode();
  }

  void EndMode() {
    if (!std::exchange(mode, std::nullopt)) return;
    editor.SetMoved(std::nullopt);
    Parent()->SetHidden(false);
  }

  /** A key that is held takes longer and longer steps. */
  void Step(int dx, int dy, bool pressed) {
    step = pressed ? std::min(step + 1, mode == kMove ? 15 : 10) : 0;
    if (!pressed) return;
    Change([&](tOverlay& box) {
      const auto take = mode == kMove ? MoveBox : ResizeBox;
      if (!take(box, dx * step, dy * step, editor.Place()) && step == 1) Beep();
    });
  }

  void DrawMarks(const tRect& box) {
    constexpr int kArrow = 7;
    const tRect frame{box.left - 5, box.top - 3, box.right + 6, box.bottom + 3};
    const int x = (frame.left + frame.right) / 2, y = (frame.top + frame.bottom) / 2;
    const tScreenPoint corner{frame.right - 1, frame.bottom - 1};
    using tArrows = std::array<tScreenPoint, 4>;  // clockwise from the upper one
    const tArrows arrows =
        mode == kMove ? tArrows{{{x, frame.top - 9},
                                 {frame.right + 9, y},
                                 {x, frame.bottom + 9},
                                 {frame.left - 9, y}}}
                      : tArrows{corner + tScreenPoint(0, -16), corner + tScreenPoint(16, 0),
                                corner + tScreenPoint(0, 16), corner + tScreenPoint(-16, 0)};

    tCanvas& canvas = Canvas();
    canvas.PushState();
    canvas.SetClipRect(0, 0, kScreenWidth - 1, kScreenHeight - 1);
    canvas.SetLogicalColor(kSlotLine, kColourSelectedGround);
    canvas.DrawBox(frame, kBoxFrame2);
    canvas.SetLogicalColor(kSlotLine, kColourTextOutline);
    canvas.SetLogicalColor(kSlotFill, kColourText);
    for (int i = 0; i < 4; ++i) DrawArrowMark(arrows[i], 90 * i, kArrow);
    canvas.PopState();
  }

  tOverlayEditor editor;
  const int index;
  std::optional<tOverlay> beforeChoice;
  std::optional<int> mode;  // kMove or kResize, while the arrows work on the page
  int step = 0;
};

}  // namespace

void OpenDataInformation(const tRef<tWindow>& opener, const tOverlayEditor& editor, int index) {
  if (const auto box = editor.At(index)) {
    OpenPopup<tDataBoxSettingsWindow>(opener, editor, index, *box);
  }
}

void OpenDataInformation(const tRef<tWindow>& opener, const tDeviceDataIdent& item) {
  OpenPopup<tDataInformation>(opener, item);
}
