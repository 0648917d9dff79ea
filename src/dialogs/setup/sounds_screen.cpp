#include "dialogs/setup/sounds_screen.h"

#include "ui/toolkit/check_box.h"
#include "ui/toolkit/drop_down_list.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/slider.h"
#include "userdata/settings/sounds.h"

namespace {

using enum tControlKind;

enum { kKeySounds, kAlarmSounds, kVolume, kAlarmStyle, kExternalAudio, kTitle, kHigh, kLow };
constexpr tControlTemplate kControls[] = {
    {CheckBox,
     kKeySounds,
     {24, 32, 209, 25},
     "Key Press Sounds",
     "Enables the sounds made when keys are pressed."},
    {CheckBox,
     kAlarmSounds,
     {24, 72, 209, 25},
     "Alarm Sounds",
     "Enables the sounds made when an alarm goes off."},
    {CheckBox, kExternalAudio, {244, 32, 209, 25}, "Use External Audio"},
    {Slider, kVolume, {84, 120, 309, 49}, "Volume", "Sets the sound volume level."},
    {Label, kLow, {8, 144, 65, 25}, "Low##end of a scale", "", {}, 2},
    {Label, kHigh, {404, 144, 65, 25}, "High##end of a scale"},
    {DropDownList,
     kAlarmStyle,
     {24, 192, 429, 57},
     "Alarm Style",
     "Sets the type of sounds played when an alarm goes off."},
    {Title, kTitle, {}, "Sounds"},
};

}  // namespace

tSoundsScreen::tSoundsScreen(const tWindowOrder& order)
    : tSettingsDialog(order, {476, 273}, kAudioSettings.number) {}

void tSoundsScreen::BuildControls() { CreateControls(kControls); }

void tSoundsScreen::Open() {
  Control(kExternalAudio).SetVisible(false);  // this unit has only its own speaker
  const tAudioSettings audio = kAudioSettings.Load();
  Control<tCheckBox>(kKeySounds).SetChecked(audio.keySounds);
  Control<tCheckBox>(kAlarmSounds).SetChecked(audio.alarmSounds);
  auto& volume = Control<tSlider>(kVolume);
  volume.SetRange(0, tAudioSettings::kFullVolume);
  volume.SetStep(tAudioSettings::kVolumeStep);
  volume.SetValue(audio.volume);
  Offer(kAlarmStyle, {"Beeps", "Sound Effects", "Songs"});
  Control<tDropDownList>(kAlarmStyle).SetSelection(static_cast<int>(audio.style));
}

void tSoundsScreen::OnControlChanged(int id) {
  // A list that is still open only shows what there is.
  if (Control(id).IsEditing()) return;
  tAudioSettings audio = kAudioSettings.Load();
  audio.keySounds = Control<tCheckBox>(kKeySounds).IsChecked();
  audio.alarmSounds = Control<tCheckBox>(kAlarmSounds).IsChecked();
  audio.volume = Control<tSlider>(kVolume).GetValue();
  audio.style = static_cast<tAlarmStyle>(Control<tDropDownList>(kAlarmStyle).GetSelection());
  kAudioSettings.Save(audio);
  Shell().NotifyDisplaySettingsChanged();
}
