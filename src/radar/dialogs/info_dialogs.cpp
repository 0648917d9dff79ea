#include "core/text/number_text.h"
#include "graphics/colours.h"
#include "radar/dialogs/radar_dialog.h"
#include "radar/picture/readouts.h"
#include "radar/radar_manager.h"
#include "ui/toolkit/window_factory.h"

namespace {

using enum tControlKind;
using tStatus = const tScannerStatus&;

template <tRadarLevel level>
tString Steps(tStatus scanner) {
  const int steps = scanner.model.steps[level];
  return steps == tScannerModel::kNoSteps ? tString() : IntText(steps);
}

tString Truth(bool is) { return is ? "True" : "False"; }

/** A value is empty when it is not known. */
constexpr struct {
  const char* caption;
  tString (*value)(tStatus);
} kRows[] = {
    {"Radar Status:", [](tStatus s) { return tString(RadarStateText(s.state)); }},
    {"Model:", [](tStatus s) { return tString(s.model.name); }},
    {"Serial Number:",
     [](tStatus s) { return s.serialNumber ? IntText(s.serialNumber) : tString(); }},
    {"Software Version:", [](tStatus s) { return s.softwareVersion; }},
    {"Maximum Range:",
     [](tStatus s) {
       return s.model.maxRangeNm > 0 ? FormatRange(s.model.maxRangeNm) : tString();
     }},
    {"Gain Steps:", Steps<kGain>},
    {"STC Steps:", Steps<kSeaClutter>},
    {"FTC Steps", Steps<kRainClutter>},
    {"IR Steps:", Steps<kInterference>},
    {"Has Safety Zone:", [](tStatus s) { return Truth(s.model.hasTransmitOffZone); }},
    {"Has Trails:", [](tStatus s) { return Truth(s.model.hasTrails); }},
    {"RIM Software Version:", [](tStatus s) { return s.moduleVersion; }},
    {"RIM Build Number:", [](tStatus s) { return s.moduleBuild; }},
    {"Bytes Received:", [](tStatus s) { return IntText(s.bytesReceived); }},
    {"Bytes Sent:", [](tStatus s) { return IntText(s.bytesSent); }},
};
constexpr int kRowCount = std::ssize(kRows);

/** Flickers while its count goes on. */
struct tTrafficLamp {
  int box;
  const char* name;
  int colour;
  std::uint32_t count = 0;
  bool isLit = false;
};

class tRadarInfoDialog : public tRadarDialog {
 public:
  explicit tRadarInfoDialog(const tWindowOrder& order)
      : tRadarDialog(order, AtLeftEdge({465, 436})) {
    events = {kBlinkEvent};
  }

  void BuildControls() override {
    std::vector<tControlTemplate> controls = {
        {PushButton, kUpdate, {12, 392, 217, 34}, "Force Status Update"},
        {GroupBox, kReceivedBox, {244, 392, 101, 34}},
        {GroupBox, kSentBox, {352, 392, 101, 34}},
        {Title, kTitle, {}, "Radar Information"},
    };
    for (int row = 0; row < kRowCount; ++row) {
      const auto y = static_cast<std::int16_t>(32 + 24 * row);
      controls.push_back({Label, kFirstCaption + row, {12, y, 233, 21}, kRows[row].caption});
      controls.push_back({Label, kFirstValue + row, {244, y, 209, 21}});
    }
    CreateControls(controls);
  }

  void Open() override {
    const tScannerStatus scanner = Radar().Status();
    received.count = scanner.bytesReceived;
    sent.count = scanner.bytesSent;
  }

  void OnControlActivated(int) override { Radar().RequestStatus(); }
  void OnTimer(int) override { received.isLit = sent.isLit = false; }

  void Draw() override {
    const tScannerStatus scanner = Radar().Status();
    for (int row = 0; row < kRowCount; ++row) {
      const tString value = kRows[row].value(scanner);
      Control(kFirstValue + row).SetLabel(value.IsEmpty() ? tString("Unknown") : value);
    }
    tWindow::Draw();
    DrawLamp(received, scanner.bytesReceived);
    DrawLamp(sent, scanner.bytesSent);
  }

 private:
  enum { kUpdate, kReceivedBox, kSentBox, kTitle, kFirstCaption };
  static constexpr int kFirstValue = kFirstCaption + kRowCount;

  void DrawLamp(tTrafficLamp& lamp, std::uint32_t count) {
    if (std::exchange(lamp.count, count) != count) lamp.isLit = !lamp.isLit;
    const tRect inside = Control(lamp.box).GetRect().Shrunk(2);
    tCanvas& canvas = Canvas();
    canvas.PushState();
    canvas.SetClipRect(Place());
    if (lamp.isLit) {
      canvas.SetColor(kSlotFill, lamp.colour);
      canvas.SetColor(kSlotText, kWhite);
      canvas.DrawBox(inside);
    }
    canvas.SelectFont(Control(kUpdate).Font());
    canvas.DrawText((inside.left + inside.right) / 2, (inside.top + inside.bottom) / 2, lamp.name,
                    kTextOnPoint);
    canvas.PopState();
  }

  tTrafficLamp received{kReceivedBox, "Rx", kRed}, sent{kSentBox, "Tx", kGreen};
};

/** Keeps the place for alarms of the guard zones, which have none. No menu leads here. */
class tRadarAlarmsDialog : public tWindow {
 public:
  explicit tRadarAlarmsDialog(const tWindowOrder& order) : tWindow(order, tSize{465, 372}) {}

  void BuildControls() override {
    static constexpr tControlTemplate kControls[] = {
        {PushButton, 0, {28, 72, 293, 89}, "This button does nothing."},
        {Title, 1, {}, "Radar Alarms"}};
    CreateControls(kControls);
  }
};

}  // namespace

void AddRadarInfoDialogs() {
  AddWindow<tRadarInfoDialog>(kRadarInfoDialog);
  AddWindow<tRadarAlarmsDialog>(kRadarAlarmsDialog);
}
