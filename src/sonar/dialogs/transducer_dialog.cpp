#include "core/text/translate.h"
#include "kernel/host/device_model.h"
#include "sonar/dialogs/sonar_dialog.h"
#include "sonar/sonar_settings.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/radio_button.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"

namespace {

using enum tControlKind;
using tMode = tSonarChannelMode::tMode;
// The id of a radio button is its mode.
enum { kOnly200kHz, kOnly50kHz, kBoth, kHighPower, kTitle };

// clang-format off
constexpr tControlTemplate kControls[] = {
    {RadioButton, kBoth, {16, 32, 225, 25}, "50 kHz and 200 kHz",
     "Choose this option when a dual frequency transducer is connected."},
    {RadioButton, kOnly50kHz, {16, 72, 217, 25}, "50 kHz Only",
     "Choose this option when a 50 kHz only transducer is connected."},
    {RadioButton, kOnly200kHz, {16, 112, 217, 25}, "200 kHz Only",
     "Choose this option when a 200 kHz only transducer is connected."},
    {CheckBox, kHighPower, {16, 152, 225, 25}, "High Power Array",
     "Select this option only if you are using a high power transducer array."},
    {Title, kTitle, {}, "Transducer Type"},
};
// clang-format on

bool HasHighPower() { return GetProductBrand() == tBrand::Velmarix; }

class tTransducerDialog : public tSonarDialog {
 public:
  explicit tTransducerDialog(const tWindowOrder& order)
      : tSonarDialog(order, tSize{261, HasHighPower() ? 189 : 151}) {}

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    if (const tMode detected = kDetectedTransducer.Load().mode; detected != tMode::Undetected) {
      return Report(detected);
    }
    for (const int id : {kOnly200kHz, kOnly50kHz, kBoth}) {
      Control<tRadioButton>(id).SetSelected(id == type.mode);
    }
    SetFocus(kBoth);
    Control(kHighPower).SetVisible(HasHighPower());
    Check(kHighPower, type.highPower);
  }

  void OnControlChanged(int id) override {
    if (id == kHighPower) return IsChecked(id) ? Warn() : Take({type.mode, false});
    if (Control<tRadioButton>(id).IsSelected()) Take({static_cast<tMode>(id), type.highPower});
  }

 private:
  void Report(tMode detected) {
    SetHidden(true);
    TellFirst(
        *this,
        {.text = Tr("The transducer currently connected is") + " " + Control(detected).GetLabel(),
         .title = Tr("Transducer AutoDetect"),
         .icon = kWarningIcon,
         .button = {}},
        [this] { Close(); });
  }

  void Warn() {
    const tString option = Tr("High Power Array");
    const tString question =
        Tr("Select \"%s\" only if you are using a high power transducer array capable of at least "
           "1000 watts RMS.",
           {option}) +
        "\n\n" +
        Tr("You will cause permanent damage to your transducer if it is not capable of at least "
           "1000 watts RMS.") +
        "\n\n" + Tr("Are you sure you want to select \"%s\"?", {option});
    const auto take = [this](bool highPower) {
      return [=, this] { Take({type.mode, highPower}); };
    };
    AskFirst(*this, {.text = question, .icon = kWarningIcon}, take(true), take(false));
  }

  void Take(const tSonarChannelMode& now) {
    Check(kHighPower, now.highPower);
    if (now == type) return;
    type = now;
    kTransducerType.Save(type);
    Shell().NotifyDisplaySettingsChanged();
  }

  void TakeEntries() override { kTransducerType.Commit(); }

  tSonarChannelMode type = kTransducerType.Load();
};

}  // namespace

void AddTransducerDialog() { AddWindow<tTransducerDialog>(kTransducerTypeDialog); }
