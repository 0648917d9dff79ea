#pragma once

#include "core/settings_record.h"
#include "core/text/language.h"
#include "userdata/settings/record_owner.h"

struct tLanguageSetting {
  tLanguage language = tLanguage::NotSet;

  /** English until the user has chosen. */
  tLanguage Used() const { return language == tLanguage::NotSet ? tLanguage::English : language; }
  void Fields(auto& record) { record.Int32(language); }
  void Mend() {
    const int number = static_cast<int>(language);
    if (number < 0 || number >= kLanguages) language = tLanguage::NotSet;
  }
};
inline constexpr tSettingsRecord<tLanguageSetting> kLanguageSetting{
    .number = 64, .onSave = TellOwner<tLanguageSetting>};

/** A switch that is stored by itself. */
template <bool byDefault>
struct tSwitchSetting {
  bool on = byDefault;
  void Fields(auto& record) { record.Bool(on); }
};

/** Windows explain themselves when no key was pressed for a while. */
inline constexpr tSettingsRecord<tSwitchSetting<true>> kPopupHelpSetting{.number = 44};

struct tSkinSetting {
  tString file = "A:\\Skins\\English.dat";
  void Fields(auto& record) { record.Text(file); }
};
inline constexpr tSettingsRecord<tSkinSetting> kSkinSetting{.number = 123};

// Records of services above, which also decide how the unit starts.

/** The unit shows what it can do, without a user. */
struct tDemoModeSetting {
  bool on = false;
  bool trailsAreDemos = false;  // it has erased all others, and no user has come since
  void Fields(auto& record) { record.Bool(on, trailsAreDemos); }
};
inline constexpr tSettingsRecord<tDemoModeSetting> kDemoModeSetting{
    .number = 85, .onSave = TellOwner<tDemoModeSetting>};
/** The unit is in the factory and offers its test pages. */
inline constexpr tSettingsRecord<tSwitchSetting<false>> kTestsSetting{.number = 97};
