#include <gtest/gtest.h>

#include <random>

#include "bench/window_bench.h"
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
#include "ui/toolkit/name_entry.h"
#include "ui/toolkit/number_entry.h"
#include "ui/toolkit/number_spinner.h"
#include "ui/toolkit/push_button.h"
#include "ui/toolkit/radio_button.h"
#include "ui/toolkit/slider.h"

namespace {

using enum tControlKind;

/** One control under test between two buttons, and a record of what the window heard. */
class tTrial : public tWindow {
 public:
  enum { kAbove, kTried, kBelow };

  tTrial(const tWindowOrder& order, tControlKind kind, int parameter)
      : tWindow(order, tSize{400, 400}), kind(kind), parameter(parameter) {}

  void BuildControls() override {
    const tControlTemplate controls[] = {
        {PushButton, kAbove, {10, 30, 300, 33}, "Above"},
        {kind, kTried, {10, 70, 300, 200}, "Tried", "", {}, parameter},
        {PushButton, kBelow, {10, 300, 300, 33}, "Below"},
    };
    CreateControls(controls);
  }
  void OnControlChanged(int id) override {
    heard += IsEditing() && id == Focus() ? "changing " : "changed ";
  }
  void OnControlActivated(int) override { heard += "activated "; }
  void OnItemChosen(int) override { heard += "chosen "; }

  using tWindow::AddControl;
  std::string Heard() { return std::exchange(heard, ""); }

  const tControlKind kind;
  const int parameter;
  std::string heard;
};

class Controls : public testing::Test {
 protected:
  template <class T>
  T& Try(tControlKind kind, int parameter = 0) {
    trial = &bench.Open(MakeRef<tTrial>(bench.Order({kDialogWindow, 1}), kind, parameter));
    trial->SetFocus(tTrial::kTried);
    return trial->Control<T>(tTrial::kTried);
  }
  tWindowBench bench;
  tTrial* trial = nullptr;
};

TEST_F(Controls, ButtonsActOnTheRelease) {
  auto& button = Try<tPushButton>(PushButton);
  bench.Press("ENT");
  EXPECT_EQ(trial->Heard(), "activated ");
  bench.Send(kEntKey);
  EXPECT_TRUE(button.IsPressed());
  EXPECT_EQ(trial->Heard(), "");

  auto& box = Try<tCheckBox>(CheckBox);
  bench.Press("ENT");
  EXPECT_TRUE(box.IsChecked());
  EXPECT_EQ(trial->Heard(), "changed ");
}

TEST_F(Controls, DropDownTakesTheChoiceOrGoesBack) {
  auto& list = Try<tDropDownList>(DropDownList);
  bench.Press("ENT");
  EXPECT_FALSE(list.IsEditing()) << "an empty one has nothing to drop down";
  for (const char* item : {"Feet", "Fathoms", "Meters"}) list.AddItem(item);
  list.SetSelection(0);

  bench.Press("ENT DOWN*2");
  EXPECT_EQ(trial->Heard(), "changing changing ");
  bench.Press("DOWN");
  EXPECT_EQ(bench.beeps, 2) << "once for the empty list, once at its end";
  bench.Press("ENT");
  EXPECT_EQ(trial->Heard(), "changed ");
  EXPECT_EQ(list.GetSelectedText(), "Meters");

  bench.Press("ENT UP EXIT");
  EXPECT_EQ(trial->Heard(), "changing changed ");
  EXPECT_EQ(list.GetSelection(), 2);
  for (const int missing : {-1, 3, 10000}) {
    list.SetSelection(missing);
    EXPECT_EQ(list.GetSelectedText(), "");
  }
}

TEST_F(Controls, NumberStaysInItsRange) {
  auto& entry = Try<tNumberEntry>(NumberEntry);
  entry.SetFormat(0, 250, 1);
  entry.SetFloat(12.5);
  bench.Press("ENT UP ENT");  // 112.5
  EXPECT_DOUBLE_EQ(entry.GetFloat(), 112.5);
  EXPECT_EQ(trial->Heard(), "changing changed activated ");
  bench.Press("ENT UP EXIT");
  EXPECT_EQ(trial->Heard(), "changing changed ") << "only ENT confirms";
  bench.Press("ENT DOWN*2");
  EXPECT_DOUBLE_EQ(entry.GetFloat(), 250.9) << "912.5 is too much, for who reads along, too";
  bench.Press("ENT");
  EXPECT_EQ(entry.GetText(), "250.9");
  bench.Press("ENT RIGHT*3 UP EXIT");
  EXPECT_DOUBLE_EQ(entry.GetFloat(), 250.9);
  entry.SetValue(-7);
  EXPECT_EQ(entry.GetValue(), 0);

  entry.SetFormat(-20, 20, 0, true);
  entry.SetValue(-20);
  EXPECT_EQ(entry.GetValue(), -20);
  bench.Press("ENT UP ENT");
  EXPECT_EQ(entry.GetValue(), 20);

  entry.SetFormat(0, 999999);
  entry.SetLeftAligned(true);
  entry.SetValue(42);
  EXPECT_EQ(entry.GetText(), "42");
  bench.Press("ENT ENT");
  EXPECT_EQ(entry.GetValue(), 42);
  entry.ShowInstead("Off");
  EXPECT_EQ(entry.GetText(), "Off");
  EXPECT_EQ(entry.GetValue(), 0);
  for (const char* look : {"ENT UP EXIT", "ENT RIGHT ENT"}) {
    bench.Press(look);
    EXPECT_EQ(entry.GetText(), "Off");
  }
  bench.Press("ENT UP ENT");
  EXPECT_EQ(entry.GetText(), "1");
}

TEST_F(Controls, EntryThatIsLookedAtStaysAsItWas) {
  auto& entry = Try<tNameEntry>(NameEntry);
  entry.SetText("Reef");
  bench.Press("ENT RIGHT EXIT");
  EXPECT_EQ(trial->Heard(), "");
  bench.Press("ENT RIGHT ENT");
  EXPECT_EQ(trial->Heard(), "activated ");
  bench.Press("ENT UP DOWN ENT");
  EXPECT_FALSE(entry.HasNewText());
  bench.Press("ENT UP ENT");
  EXPECT_TRUE(entry.HasNewText());
}

TEST_F(Controls, NameIsWrittenLetterByLetter) {
  auto& entry = Try<tNameEntry>(NameEntry);
  entry.SetFormat(5);
  bench.Press("ENT UP*2 RIGHT UP*3 ENT");
  EXPECT_EQ(entry.GetText(), "Bc");
  EXPECT_TRUE(trial->Heard().ends_with("changed activated "));
  bench.Press("ENT RIGHT*9 UP");
  EXPECT_EQ(entry.GetCursor(), 4);
  bench.Press("EXIT");
  EXPECT_EQ(entry.GetText(), "Bc");

  entry.SetText("A name from elsewhere is longer");
  bench.Press("ENT UP ENT");
  EXPECT_EQ(entry.GetText(), "B name from elsewhere is longer");
  entry.SetText("Short");
  bench.Press("ENT RIGHT*9");
  EXPECT_EQ(entry.GetCursor(), 4);

  bench.Press("EXIT");
  entry.SetLanguage(tLanguage::Dutch);
  entry.SetText("IKL");
  bench.Press("ENT RIGHT DOWN RIGHT UP ENT");
  EXPECT_EQ(entry.GetText(), "IJm") << "for IJmuiden";
}

TEST_F(Controls, EntriesOfFixedPlaces) {
  auto& code = Try<tCodeEntry>(CodeEntry);
  code.SetSegments({{tCharacterSet::BlankStar, 4}});
  bench.Press("ENT UP RIGHT*2 UP ENT");
  EXPECT_EQ(code.GetText(), "* * ");

  auto& time = Try<tFormattedEntry>(FormattedEntry);
  time.SetFormat(tTimeFormat::Hours12);
  time.SetTime(tDateTime(17 * 3600 + 61));
  bench.Press("ENT RIGHT*6 UP ENT");
  EXPECT_EQ(time.GetTime(), tDateTime(5 * 3600 + 61)) << "from PM to AM";
  bench.Press("ENT UP*2 ENT");
  EXPECT_EQ(time.GetTime(), std::nullopt) << "25 hours";

  auto& latitude = Try<tCoordinateEntry>(CoordinateEntry, 0);
  const tPositionFormat format;
  const tPositionText text = format.FormatPosition(tLatLon::Degrees(54.5, 10), '0');
  latitude.SetFormat(format);
  EXPECT_EQ(latitude.GetText(), "N  --°--.---'");
  latitude.SetPosition(text);
  bench.Press("ENT UP RIGHT DOWN ENT");
  EXPECT_EQ(latitude.GetText(), "S  44°30.000'");
  const auto read = format.ParsePosition({{latitude.GetText(), text.lines[1], {}}, true});
  ASSERT_TRUE(read);
  EXPECT_NEAR(read->lat, tLatLon::Degrees(-44.5, 0).lat, 1e-9);
  latitude.ClearDigits();
  EXPECT_EQ(latitude.GetText(), "S  --°--.---'");
}

TEST_F(Controls, EveryNotationCanBeTypedAndRead) {
  struct tPlace {
    double latitude, longitude;
  };
  const tPlace places[] = {{54.5, 10}, {53, -7.5}, {62, 25}, {52, -1},  {51, 7},
                           {-40, 175}, {60, 15},   {47, 8},  {24, 121}, {38, 23}};
  for (int notation = 0; notation < kPositionNotations; ++notation) {
    if (tPositionNotation(notation) == tPositionNotation::MapFix ||
        tPositionNotation(notation) == tPositionNotation::LoranTd) {
      continue;  // need charts and stations near the place
    }
    tPositionSettings settings;
    settings.format = tPositionNotation(notation);
    const tPositionFormat format(settings);
    bool found = false;
    for (const tPlace& place : places) {
      const tLatLon position = tLatLon::Degrees(place.latitude, place.longitude);
      const auto written = format.TryFormatPosition(position, '0', settings.format);
      if (!written) continue;
      found = true;
      tPositionText typed{{}, written->northern};
      for (int line = 0; line < 3; ++line) {
        tCoordinateEntry entry({0, 0, 200, 56}, line);
        entry.SetFormat(format);
        entry.SetPosition(*written);
        EXPECT_EQ(entry.IsVisible(), !written->lines[line].IsEmpty());
        entry.OnKey(tKey::Ent, false);
        for (const tKey key : {tKey::Up, tKey::Down, tKey::Ent}) entry.OnKey(key, key != tKey::Ent);
        typed.lines[line] = entry.GetText();
      }
      const auto read = format.ParsePosition(typed);
      ASSERT_TRUE(read) << PositionFormatName(settings.format) << ": " << typed.lines[0] << " "
                        << typed.lines[1];
      EXPECT_NEAR(read->lat, position.lat, 1e-5) << PositionFormatName(settings.format);
    }
    EXPECT_TRUE(found) << PositionFormatName(settings.format);
  }
}

TEST_F(Controls, BarsApplyWhileTheyMove) {
  auto& slider = Try<tSlider>(Slider);
  slider.SetRange(-300, 300);
  slider.SetStep(250);
  bench.Press("RIGHT*3");
  EXPECT_EQ(slider.GetValue(), 300);
  EXPECT_EQ(trial->Heard(), "changed changed ");
  EXPECT_EQ(bench.beeps, 1);
  bench.Press("ENT LEFT EXIT");
  EXPECT_EQ(slider.GetValue(), 50) << "EXIT has nothing to give up";
  EXPECT_EQ(bench.Windows(), 1);

  auto& bar = Try<tLevelBar>(LevelBar);
  bar.SetStep(25);
  bar.SetValue(51);
  bench.Press("UP*2");
  EXPECT_EQ(bar.GetValue(), 100);
  bench.Press("UP DOWN EXIT");
  EXPECT_EQ(bar.GetValue(), 75);

  auto& spinner = Try<tNumberSpinner>(NumberSpinner);
  spinner.SetRange(350, 20, 10);  // bearings through north
  spinner.SetValue(0);
  bench.Press("ENT DOWN*2");
  EXPECT_EQ(spinner.GetValue(), 350);
  bench.Press("UP*5 ENT");
  EXPECT_EQ(spinner.GetValue(), 20);
  bench.Press("ENT DOWN EXIT");
  EXPECT_EQ(spinner.GetValue(), 20);

  auto& choice = Try<tChoiceSpinner>(ChoiceSpinner);
  choice.AddItem("MMC 1", 4);
  choice.AddItem("MMC 2", 5);
  bench.Press("LEFT ENT");
  EXPECT_EQ(choice.GetTag(), 5);
  EXPECT_EQ(trial->Heard(), "changed chosen ");
}

TEST_F(Controls, RadioButtonsOfAGroupLetGoOfEachOther) {
  auto& first = Try<tRadioButton>(RadioButton, 7);
  const auto other = MakeRef<tRadioButton>(tRect{0, 0, 99, 24}, 7);
  const auto stranger = MakeRef<tRadioButton>(tRect{0, 0, 99, 24}, 8);
  trial->AddControl(other);
  trial->AddControl(stranger);
  other->SetSelected(true);
  stranger->SetSelected(true);
  bench.Press("ENT");
  EXPECT_TRUE(first.IsSelected());
  EXPECT_FALSE(other->IsSelected());
  EXPECT_TRUE(stranger->IsSelected());
  EXPECT_EQ(trial->Heard(), "changed changed ") << "once for each button of the group";
}

TEST_F(Controls, ListsAreLeftAtTheirEnds) {
  auto& list = Try<tListBox>(ListBox);
  for (int i = 0; i < 30; ++i) list.AddItem(std::string(1, char('A' + i % 26)), i);
  trial->SetFocus(tTrial::kAbove);
  bench.Press("DOWN");
  EXPECT_TRUE(list.IsEditing()) << "the arrows work a list at once";
  bench.Hold("DOWN", 50);
  EXPECT_EQ(list.Selection(), 29);
  EXPECT_EQ(trial->Focus(), tTrial::kTried) << "a held arrow stops at the end";
  EXPECT_EQ(bench.beeps, 1);
  EXPECT_EQ(list.TopRow(), 30 - list.VisibleRows());
  bench.Press("DOWN");
  EXPECT_EQ(trial->Focus(), tTrial::kBelow);
  bench.Press("UP LEFT*9 UP");
  EXPECT_EQ(trial->Focus(), tTrial::kAbove) << "Left turns pages up to the first row";

  list.Clear();
  bench.Press("DOWN");
  EXPECT_EQ(trial->Focus(), tTrial::kBelow) << "there is nothing to do in an empty list";
}

TEST_F(Controls, SortedItemsFindTheirPlace) {
  auto& list = Try<tListBox>(ListBox);
  EXPECT_EQ(list.AddItem("WPT 10", 1, true), 0);
  EXPECT_EQ(list.AddItem("WPT 9", 1, true), 0);
  EXPECT_EQ(list.AddItem("WPT 11", 1, true), 2);
  list.SetItemText(1, "WPT 10b");
  list.SetItemText(99, "last");
  EXPECT_EQ(list.GetItemText(1), "WPT 10b");
  EXPECT_EQ(list.GetItemText(3), "last");
  EXPECT_EQ(list.GetItemText(4), "");
}

TEST_F(Controls, ColumnListAsksOnlyForRowsThatAreSeen) {
  auto& list = Try<tColumnList>(ColumnList);
  int asked = 0;
  list.AddColumn({.from = 0, .to = 800, .text = [&](int row) {
                    ++asked;
                    EXPECT_LT(row, 50000);
                    return tString("row");
                  }});
  list.SetRowCount(50000);
  list.SetSelection(49999);
  bench.Draw();
  EXPECT_LE(asked, list.VisibleRows() + 1);
  EXPECT_EQ(list.TopRow(), 50000 - list.VisibleRows());
  bench.Press("ENT");
  EXPECT_EQ(trial->Heard(), "chosen ");
  EXPECT_TRUE(list.IsEditing()) << "the user may choose the next one";

  list.Clear();
  const int name = list.AddColumn({.from = 0, .to = 99});
  const int distance = list.AddColumn({.from = 100, .to = 199});
  list.AddCell(name, "Fairway", false, 7);
  list.AddCell(name, "Pier");
  list.AddCell(distance, "1.2");  // comes later than the names
  EXPECT_EQ(list.Count(), 2);
  EXPECT_EQ(list.GetCellText(distance, 1), "");
  EXPECT_EQ(list.GetTag(name, 0), 7);
  list.SetSelection(0);
  bench.Press("ENT");
  EXPECT_EQ(trial->Heard(), "") << "the row is disabled";
}

TEST_F(Controls, TreeOpensClosesAndMarks) {
  auto& tree = Try<tItemList>(ItemList);
  const int gps = tree.AddItem({.text = "GPS", .isBranch = true});
  const int sonar = tree.AddItem({.text = "Sonar", .isBranch = true});
  EXPECT_EQ(tree.AddItem({.text = "Speed", .parent = gps}), 1);
  EXPECT_EQ(tree.AddItem({.text = "Course", .parent = gps}), 2);
  EXPECT_EQ(tree.AddItem({.text = "Depth", .parent = sonar + 2}), 4);
  EXPECT_EQ(tree.AddItem({.text = "lost", .parent = 99}), -1);
  EXPECT_EQ(tree.GetChildCount(), 2);
  EXPECT_EQ(tree.GetChildCount(0), 2);
  EXPECT_EQ(tree.GetParent(4), 3);

  bench.Press("DOWN ENT");  // to "Speed", mark it
  EXPECT_TRUE(tree.IsChecked(1));
  bench.Press("DOWN ENT");
  EXPECT_FALSE(tree.IsChecked(1)) << "a single mark moves on";
  tree.SetCheckMode(tItemList::tCheckMode::Several);
  tree.SetMaxChecked(1);
  bench.Press("UP ENT");
  EXPECT_FALSE(tree.IsChecked(1)) << "one is all that may be marked";

  bench.Press("UP ENT DOWN");
  EXPECT_EQ(tree.GetSelected(), 3) << "the closed branch is passed over";
  tree.RemoveItem(0);
  EXPECT_EQ(tree.GetParent(1), 0);
}

TEST_F(Controls, ABranchThatOpensComesIntoSight) {
  auto& tree = Try<tItemList>(ItemList);
  for (int i = 0; i < 40; ++i) tree.AddItem({.text = "GPS", .isBranch = true, .expanded = false});
  const int lowest = tree.VisibleRows() - 1;
  for (int i = 0; i < 2; ++i) tree.AddItem({.text = "Speed", .parent = lowest});
  tree.Activate(lowest);
  EXPECT_EQ(tree.TopRow(), 2);
  tree.Activate(lowest);
  for (int i = 0; i < 40; ++i) tree.AddItem({.text = "Course", .parent = lowest});
  tree.Activate(lowest);
  EXPECT_EQ(tree.TopRow(), lowest) << "its own row stays";
}

/** Whatever a user does while the content changes under his fingers. */
TEST_F(Controls, BearAnyKeysAndAnyContent) {
  std::minstd_rand random(7);
  const auto pick = [&](int n) { return static_cast<int>(random() % n); };
  const char* keys[] = {"UP", "DOWN", "LEFT", "RIGHT", "ENT", "EXIT"};
  for (int kind = 0; kind <= static_cast<int>(ItemList); ++kind) {
    if (kind == 3 || tControlKind(kind) == Title || tControlKind(kind) == DialGauge) continue;
    Try<tControl>(tControlKind(kind));
    for (int i = 0; i < 1500; ++i) {
      if (bench.Windows() == 0) Try<tControl>(tControlKind(kind));
      tControl& control = trial->Control(tTrial::kTried);
      if (auto* list = dynamic_cast<tListBox*>(&control)) {
        pick(9) ? void(list->AddItem("item", pick(5), pick(2))) : list->Clear();
        list->SetSelection(pick(40) - 1, pick(2));
      } else if (auto* columns = dynamic_cast<tColumnList*>(&control)) {
        if (pick(9) == 0) columns->Clear();
        if (pick(5) == 0) columns->AddColumn({.from = pick(300), .to = pick(900), .title = "x"});
        columns->AddCell(pick(3), "Row", pick(2));
      } else if (auto* tree = dynamic_cast<tItemList*>(&control)) {
        tree->AddItem({.text = "item",
                       .parent = pick(2) ? std::optional(pick(20)) : std::nullopt,
                       .isBranch = pick(2) == 0,
                       .expanded = pick(2) == 0});
        tree->RemoveItem(pick(30));
      } else if (auto* drop = dynamic_cast<tDropDownList*>(&control)) {
        pick(9) ? drop->AddItem("item") : drop->Clear();
      } else if (auto* number = dynamic_cast<tNumberEntry*>(&control); number && pick(9) == 0) {
        pick(2) ? number->ShowInstead("Off")
                : number->SetFormat(-pick(99999), pick(99999), pick(4), pick(2));
      } else if (auto* name = dynamic_cast<tNameEntry*>(&control); name && pick(9) == 0) {
        name->SetFormat(pick(30));
      }
      if (pick(9) == 0) control.SetVisible(pick(2));
      if (pick(9) == 0) control.SetEnabled(pick(2));
      bench.Press(keys[pick(6)]);
      if (bench.Windows() > 0 && pick(20) == 0) bench.Draw(pick(2) ? kShowHelp : kShowInFront);
    }
    bench.Press("EXIT EXIT EXIT");
  }
}

}  // namespace
