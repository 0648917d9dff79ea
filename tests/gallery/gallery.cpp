// links: ui_toolkit test_bench
#include <filesystem>
#include <iostream>

#include "bench/window_bench.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "core/text/translator.h"
#include "graphics/display.h"
#include "ui/toolkit/check_box.h"
#include "ui/toolkit/choice_spinner.h"
#include "ui/toolkit/code_entry.h"
#include "ui/toolkit/column_list.h"
#include "ui/toolkit/coordinate_entry.h"
#include "ui/toolkit/drop_down_list.h"
#include "ui/toolkit/formatted_entry.h"
#include "ui/toolkit/item_list.h"
#include "ui/toolkit/level_bar.h"
#include "ui/toolkit/list_box.h"
#include "ui/toolkit/message_box.h"
#include "ui/toolkit/name_entry.h"
#include "ui/toolkit/number_entry.h"
#include "ui/toolkit/number_spinner.h"
#include "ui/toolkit/percent_bar.h"
#include "ui/toolkit/push_button.h"
#include "ui/toolkit/radio_button.h"
#include "ui/toolkit/slider.h"
#include "ui/toolkit/tabbed_page.h"
#include "ui/toolkit/text_view.h"

/** gallery FOLDER: pictures of every control in every state, in each display mode and in the
 *  languages with the longest words, to look at. */

namespace {

using enum tControlKind;

/** What these labels become in the language with the longest word for each. */
constexpr std::pair<std::string_view, const char*> kLongest[] = {
    {"Alarm Style", "Стиль сигнала тревоги"},
    {"Key Press Sounds", "Zvuková signalizace při stisku tlačítek"},
    {"Alarm Sounds", "Hälytysäänet käytössä"},
    {"Use External Audio", "Использовать внешний источник звука"},
    {"Beeps", "Звуковые сигналы"},
    {"Sound Effects", "Звуковые эффекты"},
    {"Brightness", "Hintergrundhelligkeit"},
    {"Loading", "Идет загрузка данных"},
    {"Depth", "Глубина под килем"},
    {"Offset", "Поправка датчика"},
    {"Copy To", "Скопировать на карту памяти"},
    {"Postal Code", "Почтовый индекс города"},
    {"Display Mode", "Режим отображения информации"},
    {"Find Intersection", "Encontrar la intersección de las calles"},
    {"Save Data", "Сохранить все данные"},
    {"Load Data", "Загрузить все данные"},
    {"Units of Measure", "Единицы измерения величин, используемые прибором"},
    {"Volume", "Громкость звука"},
};

void Lengthen(tWindow& window) {
  const auto longest = [](const tString& text) {
    for (const auto& [english, other] : kLongest) {
      if (text == tString(english)) return tString(other);
    }
    return text;
  };
  for (int id = 0; id < 100; ++id) {
    if (tControl* control = window.FindControl(id)) {
      control->SetLabel(longest(control->GetLabel()));
    }
  }
  window.SetTitle(longest(window.GetTitle()));
}

/** Every control that holds one value, at rest and greyed. */
class tValues : public tWindow {
 public:
  explicit tValues(const tWindowOrder& order) : tWindow(order, tSize{790, 590}) {}

  enum {
    kSlider,
    kNumber,
    kSigned,
    kName,
    kCode,
    kTime,
    kLatitude,
    kLongitude,
    kDropDown,
    kSpinner,
    kChoice,
    kCheck1,
    kCheck2,
    kCheck3,
    kRadio1,
    kRadio2,
    kRadio3,
    kPercent,
    kLevel,
    kButton1,
    kButton2,
    kGroup1,
    kGroup2,
    kLabel1,
    kLabel2,
    kLabel3,
    kGreyed = 50,
    kTitle = 100
  };

  void BuildControls() override {
    static constexpr tControlTemplate kControls[] = {
        {GroupBox, kGroup1, {12, 30, 250, 130}, "Alarm Style"},
        {GroupBox, kGroup2, {275, 30, 180, 130}, ""},
        {CheckBox,
         kCheck1,
         {24, 55, 226, 25},
         "Key Press Sounds",
         "Enables the sounds made when keys are pressed."},
        {CheckBox, kCheck2, {24, 85, 226, 25}, "Alarm Sounds"},
        {CheckBox, kCheck3, {24, 115, 226, 25}, "Use External Audio"},
        {RadioButton, kRadio1, {285, 45, 160, 25}, "Beeps", "", {}, 1},
        {RadioButton, kRadio2, {285, 75, 160, 25}, "Sound Effects", "", {}, 1},
        {RadioButton, kRadio3, {285, 105, 160, 25}, "Songs", "", {}, 1},
        {Slider, kSlider, {470, 30, 230, 49}, "Brightness", "Sets the display brightness."},
        {PercentBar, kPercent, {470, 90, 230, 57}, "Loading"},
        {LevelBar, kLevel, {730, 30, 40, 142}, ""},
        {NumberEntry, kNumber, {12, 175, 120, 57}, "Depth"},
        {NumberEntry, kSigned, {145, 175, 120, 57}, "Offset"},
        {NumberSpinner, kSpinner, {275, 175, 180, 57}, "Course"},
        {ChoiceSpinner, kChoice, {470, 175, 230, 57}, "Copy To"},
        {NameEntry, kName, {12, 245, 253, 57}, "Name"},
        {CodeEntry, kCode, {275, 245, 180, 57}, "Postal Code"},
        {FormattedEntry, kTime, {470, 245, 230, 57}, "Local Time"},
        {CoordinateEntry, kLatitude, {12, 315, 253, 57}, "Zone", "", {}, 0},
        {CoordinateEntry, kLongitude, {275, 315, 180, 57}, "Easting", "", {}, 1},
        {DropDownList, kDropDown, {470, 315, 230, 57}, "Display Mode"},
        {PushButton, kButton1, {12, 385, 253, 33}, "Find Intersection"},
        {PushButton, kButton2, {275, 385, 180, 39}, "Save Data"},
        {Label, kLabel1, {470, 385, 230, 25}, "Left"},
        {Label, kLabel2, {470, 385, 230, 25}, "Centre", "", {}, 1},
        {Label, kLabel3, {470, 385, 230, 25}, "Right", "", {}, 2},
        {CheckBox, kGreyed + 0, {12, 440, 200, 25}, "Alarm Sounds"},
        {RadioButton, kGreyed + 1, {225, 440, 160, 25}, "Songs"},
        {PushButton, kGreyed + 2, {400, 435, 170, 33}, "Load Data"},
        {Label, kGreyed + 3, {590, 440, 170, 25}, "Working..."},
        {NumberEntry, kGreyed + 4, {12, 480, 120, 57}, "Depth"},
        {DropDownList, kGreyed + 5, {145, 480, 200, 57}, "Display Mode"},
        {Slider, kGreyed + 6, {360, 480, 200, 49}, "Volume"},
        {ChoiceSpinner, kGreyed + 7, {575, 480, 200, 57}, "Copy To"},
        {Title, kTitle, {}, "Units of Measure"},
    };
    CreateControls(kControls);
  }

  void Open() override {
    Control<tSlider>(kSlider).SetValue(7);
    Control<tPercentBar>(kPercent).SetValue(64);
    auto& level = Control<tLevelBar>(kLevel);
    level.SetValue(70);
    level.SetMarkerLevel(40);
    Control<tCheckBox>(kCheck1).SetChecked(true);
    Control<tRadioButton>(kRadio2).SetSelected(true);
    Control<tNumberEntry>(kNumber).SetFormat(0, 999, 1);
    Control<tNumberEntry>(kNumber).SetFloat(12.5);
    Control<tNumberEntry>(kSigned).SetFormat(-99, 99, 1, true);
    Control<tNumberEntry>(kSigned).SetFloat(-3.5);
    Control<tNumberSpinner>(kSpinner).SetRange(0, 359, 5);
    Control<tNumberSpinner>(kSpinner).SetValue(235);
    Control<tChoiceSpinner>(kChoice).AddItem("MMC 1");
    Control<tChoiceSpinner>(kChoice).AddItem("MMC 2");
    Control<tNameEntry>(kName).SetText("Fairway Buoy");
    Control<tCodeEntry>(kCode).SetSegments({{tCharacterSet::MoreDigits, 7}});
    Control<tCodeEntry>(kCode).SetText("0074145");
    Control<tFormattedEntry>(kTime).SetFormat(tTimeFormat::Hours12);
    Control<tFormattedEntry>(kTime).SetTime(tDateTime(17 * 3600 + 301));
    const tPositionFormat format;
    const tPositionText text = format.FormatPosition(tLatLon::Degrees(54.31, 10.14), '0');
    Control<tCoordinateEntry>(kLatitude).SetFormat(format);
    Control<tCoordinateEntry>(kLatitude).SetPosition(text);
    Control<tCoordinateEntry>(kLongitude).SetFormat(format);
    Control<tCoordinateEntry>(kLongitude).SetPosition(text);
    for (const int id : {int{kDropDown}, kGreyed + 5}) {
      for (const char* item : {"Normal", "High Contrast", "Night Viewing", "User"}) {
        Control<tDropDownList>(id).AddItem(Tr(item));
      }
      Control<tDropDownList>(id).SetSelection(1);
    }
    Control<tSlider>(kGreyed + 6).SetValue(3);
    Control<tChoiceSpinner>(kGreyed + 7).AddItem("MMC 1");
    for (int id = kGreyed; id < kGreyed + 8; ++id) Control(id).SetEnabled(false);
    SetFocus(kCheck1);
  }
};

/** The lists. */
class tLists : public tWindow {
 public:
  explicit tLists(const tWindowOrder& order) : tWindow(order, tSize{790, 590}) {}

  void BuildControls() override {
    static constexpr tControlTemplate kControls[] = {
        {ListBox, 0, {12, 30, 200, 250}, "Coordinate System"},
        {ColumnList,
         1,
         {225, 30, 550, 250},
         "Saved Routes",
         "Choose a route by pressing the ENT key."},
        {ItemList, 2, {12, 295, 300, 280}, ""},
        {ListBox, 3, {325, 295, 295, 280}, "Icons", "", {}, 1},
        {TextView, 4, {632, 295, 146, 280}, "Amenities"},
        {Title, 100, {}, "Routes"},
    };
    CreateControls(kControls);
  }

  void Open() override {
    auto& notations = Control<tListBox>(0);
    for (int i = 0; i < kPositionNotations; ++i) {
      notations.AddItem(PositionFormatName(tPositionNotation(i)), i, false, i != 4);
    }
    auto& routes = Control<tColumnList>(1);
    routes.AddColumn({.from = 0, .to = 39, .isIcon = true, .centred = true, .icon = [](int row) {
                        return 10000 + row % 60;
                      }});
    routes.AddColumn({.from = 40, .to = 289, .title = "Name", .text = [](int row) {
                        return tString("Harbour ") + IntText(row + 1);
                      }});
    routes.AddColumn({.from = 290, .to = 399, .title = "Distance", .text = [](int row) {
                        return DecimalText(row * 0.37, 1) + tString(" nm");
                      }});
    routes.AddColumn({.from = 400, .to = 520, .title = "Bearing", .text = [](int row) {
                        return IntText(row * 7 % 360) + tString("°");
                      }});
    routes.SetRowCount(50000);
    routes.SetSelection(20000, true);
    auto& tree = Control<tItemList>(2);
    tree.SetCheckMode(tItemList::tCheckMode::Several);
    tree.SetMaxChecked(3);
    for (const char* group : {"GPS Data", "Sonar", "Engine Data"}) {
      const int branch =
          tree.AddItem({.text = group, .isBranch = true, .expanded = group[0] != 'S'});
      tree.AddItem({.text = "Speed", .parent = branch, .checked = true});
      tree.AddItem({.text = "Water temperature", .parent = branch});
      tree.AddItem({.text = "Battery", .parent = branch});
    }
    auto& icons = Control<tListBox>(3);
    icons.ShowIcons();
    for (int i = 0; i < 63; ++i) icons.AddItem("", 10000 + i);
    icons.SetSelection(11);
    auto& text = Control<tTextView>(4);
    for (int i = 0; i < 4; ++i)
      text.AddText("Fuel, water, shower and a good place to eat, open until sunset.");
    SetFocus(1);
    Edit(1);
  }
};

/** Dialogs as the screens lay them out, to judge the distances. */
class tWaypointDialog : public tWindow {
 public:
  explicit tWaypointDialog(const tWindowOrder& order) : tWindow(order, tSize{457, 329}) {}
  void BuildControls() override {
    static constexpr tControlTemplate kControls[] = {
        {NameEntry, 0, {24, 32, 201, 57}, "Name", "Enter a name for the waypoint."},
        {CoordinateEntry, 1, {248, 64, 185, 57}, "Zone", "", {}, 0},
        {NumberEntry, 2, {24, 96, 201, 57}, "Altitude"},
        {CoordinateEntry, 3, {248, 128, 185, 57}, "Easting", "", {}, 1},
        {CoordinateEntry, 4, {248, 188, 185, 57}, "Northing", "", {}, 2},
        {DropDownList, 5, {248, 248, 185, 57}, "Hemisphere"},
        {PushButton, 6, {24, 220, 201, 33}, "Choose Symbol"},
        {PushButton, 7, {240, 28, 201, 33}, "Move on Map"},
        {NumberEntry, 9, {24, 156, 201, 57}, "Depth"},
        {Title, 8, {}, "Edit Waypoint"},
    };
    CreateControls(kControls);
  }
  void Open() override {
    tPositionSettings settings;
    settings.format = tPositionNotation::Utm;
    const tPositionFormat format(settings);
    const tPositionText text = format.FormatPosition(tLatLon::Degrees(54.31, 10.14), '0');
    for (const int id : {1, 3, 4}) {
      Control<tCoordinateEntry>(id).SetFormat(format);
      Control<tCoordinateEntry>(id).SetPosition(text);
    }
    Control<tNameEntry>(0).SetText("Fairway Buoy");
    Control<tDropDownList>(5).AddItem("Northern");
    Control<tDropDownList>(5).SetSelection(0);
  }
};

class tAlarmsDialog : public tWindow {
 public:
  explicit tAlarmsDialog(const tWindowOrder& order) : tWindow(order, tSize{353, 382}) {}
  void BuildControls() override {
    static constexpr tControlTemplate kControls[] = {
        {NumberEntry, 5, {186, 297, 113, 57}, "Distance"},
        {CheckBox, 2, {33, 315, 113, 25}, "Enabled"},
        {Label, 12, {306, 336, 34, 17}, "ft"},
        {GroupBox, 11, {9, 267, 336, 106}, "Anchor Alarm"},
        {Label, 10, {306, 216, 34, 17}, "ft"},
        {NumberEntry, 4, {186, 177, 113, 57}, "Distance"},
        {CheckBox, 1, {33, 195, 113, 25}, "Enabled"},
        {GroupBox, 9, {9, 147, 336, 106}, "Off Course Alarm"},
        {Label, 8, {306, 96, 34, 17}, "ft"},
        {NumberEntry, 3, {186, 57, 113, 57}, "Distance"},
        {CheckBox, 0, {33, 75, 113, 25}, "Enabled"},
        {GroupBox, 7, {9, 27, 336, 106}, "Arrival Alarm"},
        {Title, 6, {}, "GPS Alarms"},
    };
    CreateControls(kControls);
  }
  void Open() override {
    Control<tCheckBox>(0).SetChecked(true);
    Control<tNumberEntry>(3).SetFormat(0, 9999);
    Control<tNumberEntry>(3).SetValue(528);
  }
};

/** The narrowest places that screens give to their controls. */
class tNarrowDialog : public tWindow {
 public:
  explicit tNarrowDialog(const tWindowOrder& order) : tWindow(order, tSize{440, 330}) {}
  void BuildControls() override {
    static constexpr tControlTemplate kControls[] = {
        {NumberEntry, 0, {10, 30, 65, 53}, "Offset"},
        {NumberEntry, 1, {85, 30, 65, 53}, "Width"},
        {NumberEntry, 2, {160, 50, 51, 29}, "NumberEdit", "", {}, 1},
        {FormattedEntry, 3, {220, 50, 200, 29}, "Time", "", {}, 50},
        {Slider, 4, {10, 95, 200, 40}, "Volume"},
        {DropDownList, 5, {220, 90, 200, 49}, "Display Mode"},
        {CheckBox, 6, {10, 145, 200, 20}, "Enabled"},
        {RadioButton, 7, {220, 145, 200, 20}, "Songs"},
        {PercentBar, 8, {10, 175, 398, 35}, "Loading", "", {}, 0, 9},
        {Label, 9, {10, 220, 50, 12}, "100%", "", {}, 1, 20},
        {Label, 10, {70, 220, 140, 17}, "Battery"},
        {GroupBox, 11, {220, 215, 34, 34}, ""},
        {PushButton, 12, {270, 220, 100, 29}, "Save Data"},
        {ItemList, 13, {10, 250, 200, 70}, ""},
        {NameEntry, 14, {220, 260, 165, 37}, "", "", {}, 1},
        {Title, 100, {}, "Setup"},
    };
    CreateControls(kControls);
  }
  void Open() override {
    for (const int id : {0, 1, 2}) {
      Control<tNumberEntry>(id).SetFormat(0, 999);
      Control<tNumberEntry>(id).SetValue(888);
    }
    Control<tFormattedEntry>(3).SetTime(tDateTime(17 * 3600 + 301));
    Control<tDropDownList>(5).AddItem("Night Viewing");
    Control<tDropDownList>(5).SetSelection(0);
    Control<tCheckBox>(6).SetChecked(true);
    Control<tPercentBar>(8).SetValue(50);
    auto& tree = Control<tItemList>(13);
    tree.SetItemFont(9);
    for (const char* item : {"GPS Data", "Sonar", "Engine Data"}) {
      tree.AddItem({.text = item, .checked = true});
    }
    Control<tNameEntry>(14).SetText("0012345");
  }
};

class tPlainPage : public tWindow {
 public:
  tPlainPage(const tRef<tWindow>& parent, const char* name)
      : tWindow(parent, {kDialogWindow, 60}, tRect::At({0, 0}, {343, 217})), name(name) {}
  void BuildControls() override {
    static constexpr tControlTemplate kControls[] = {
        {DropDownList,
         0,
         {9, 30, 324, 57},
         "User Data File",
         "Select the MMC card to load or store data to."},
        {DropDownList, 5, {9, 102, 325, 57}, "Save as Version:"},
        {PushButton, 2, {9, 168, 177, 39}, "Save Data"},
    };
    CreateControls(kControls);
    SetTitle(Tr(name));
  }
  void Open() override {
    Control<tDropDownList>(0).AddItem("Data.usr");
    Control<tDropDownList>(0).SetSelection(0);
  }
  const char* name;
};

class tTabs : public tTabbedPage {
 public:
  explicit tTabs(const tWindowOrder& order) : tTabbedPage(order, tSize{364, 396}) {}
  void BuildControls() override {
    static constexpr tControlTemplate kControls[] = {
        {GroupBox, 1, {10, 109, 343, 217}, ""},
        {PercentBar, 2, {10, 331, 344, 57}, "Loading"},
        {DropDownList, 0, {10, 30, 345, 57}, "MMC Card", "", {0, 1, 0, 0}},
        {Title, 3, {}, "Transfer My Data"},
    };
    CreateControls(kControls);
    SetArea(1);
  }
  void Open() override {
    for (const char* card : {"BOAT (31 MB free)", "MAPS (2 MB free)", "OLD (0 KB free)"}) {
      Control<tDropDownList>(0).AddItem(card);
    }
    Control<tDropDownList>(0).SetSelection(0);
    AddPage(MakeRef<tPlainPage>(tRef<tWindow>(this), "User Data"));
    AddPage(MakeRef<tPlainPage>(tRef<tWindow>(this), "Overlay Data"));
  }
};

class tLevelPopup : public tWindow {
 public:
  explicit tLevelPopup(const tWindowOrder& order)
      : tWindow(order, tRect::At({0, 424}, {73, 176})) {}
  void BuildControls() override {
    static constexpr tControlTemplate kControls[] = {
        {LevelBar, 0, {28, 8, 40, 142}},
        {Label, 2, {24, 156, 44, 16}, "70%", "", {}, 1, 20},
        {Title, 1, {}, "Transparency", "", {}, 1},
    };
    CreateControls(kControls);
  }
  void Open() override { Control<tLevelBar>(0).SetValue(70); }
};

std::filesystem::path gFolder = "gallery";

void Save(tWindowBench& bench, const std::string& name, int front = kShowInFront) {
  if (bench.Shot(gFolder / (name + ".png"), front)) return;
  std::cerr << "cannot write " << name << "\n";
  std::exit(1);
}

void ShowStates() {
  tWindowBench bench;
  auto& values = bench.Open<tValues>({kDialogWindow, 1});
  for (int id = 0; id <= tValues::kButton2; ++id) {
    if (!values.Control(id).TakesFocus()) continue;
    values.SetFocus(id);
    Save(bench, "focus-" + std::to_string(id), kShowHelp);
    bench.Press("ENT");
    Save(bench, "edit-" + std::to_string(id));
    bench.Press("ENT");
  }
}

void ShowLongest() {
  tWindowBench bench;
  Lengthen(bench.Open<tValues>({kDialogWindow, 1}));
  Save(bench, "values-longest");
}

void ShowDialogs() {
  tWindowBench waypoint;
  waypoint.Open<tWaypointDialog>({kDialogWindow, 2007});
  Save(waypoint, "dialog-waypoint");
  tWindowBench alarms;
  alarms.Open<tAlarmsDialog>({kDialogWindow, 2000});
  Save(alarms, "dialog-alarms");
  tWindowBench narrow;
  narrow.Open<tNarrowDialog>({kDialogWindow, 2001});
  Save(narrow, "dialog-narrow");
}

void ShowAll(const std::string& mode) {
  {
    tWindowBench bench;
    bench.Open<tValues>({kDialogWindow, 1});
    Save(bench, "values-" + mode);
  }
  tWindowBench bench;
  bench.Open<tLists>({kDialogWindow, 2});
  Save(bench, "lists-" + mode, kShowHelp);
  auto& tabs = bench.Open<tTabs>({kDialogWindow, 3});
  Save(bench, "tabs-" + mode);
  bench.Press("ENT");
  Save(bench, "tabs-edit-" + mode);
  bench.Press("ENT");
  bench.Press("DOWN DOWN");
  Save(bench, "tabs-page-" + mode, kShowHelp);
  ShowNotice(tRef<tWindow>(&tabs), {.title = "Warning",
                                    .text = "Are you sure you want to replace the current "
                                            "configuration with the default?",
                                    .icon = kQuestionIcon,
                                    .buttons = {"Yes", "No"},
                                    .standard = 2});
  bench.Press("");
  Save(bench, "box-" + mode);
  bench.Open<tLevelPopup>({kDialogWindow, 28});
  Save(bench, "level-" + mode);
}

}  // namespace

int main(int argc, char** argv) {
  if (argc > 1) gFolder = argv[1];
  std::filesystem::create_directories(gFolder);
  const std::pair<const char*, tDisplayMode> modes[] = {{"day", kDayMode},
                                                        {"contrast", kHighContrastMode},
                                                        {"night", kNightMode},
                                                        {"user", kUserMode}};
  for (const auto& [name, mode] : modes) {
    tDisplay::SetMode(mode);
    ShowAll(name);
  }
  tDisplay::SetMode(kDayMode);
  ShowStates();
  ShowLongest();
  ShowDialogs();
}
