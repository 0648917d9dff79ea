#include <array>

#include "core/settings_record.h"
#include "core/text/translate.h"
#include "dialogs/nav/common/boxes.h"
#include "dialogs/nav/finds/finds.h"
#include "dialogs/nav/finds/found_lists.h"
#include "dialogs/nav/finds/questions.h"
#include "map/search/search_bridge.h"
#include "ui/toolkit/code_entry.h"
#include "ui/toolkit/name_entry.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/window_factory.h"

namespace {

struct tFindStreetsSettings {
  tStreetField first, second;
  tSearchArea area;
  std::array<tString, 3> unusedTexts;
  std::array<bool, 2> unusedFlags = {};

  void Fields(auto& record) {
    record.Part(first, second, area).Text(unusedTexts).Bool(unusedFlags);
  }
};
constexpr tSettingsRecord<tFindStreetsSettings> kFindStreetsSettings{.number = 69};

enum { kFirst, kSecond, kCity, kFindStreet, kPostalCode, kFindIntersection, kTitle };
using enum tControlKind;
// clang-format off
constexpr tControlTemplate kControls[] = {
    {NameEntry, kFirst, {24, 32, 593, 57}, "First Street",
     "The name of the first street to find."},
    {NameEntry, kSecond, {24, 104, 593, 57}, "Second Street",
     "The name of the second street to find.", {.down = kCity}},
    {NameEntry, kCity, {24, 176, 417, 57}, "City", "The city to search in.",
     {.down = kFindStreet}},
    {PushButton, kFindStreet, {24, 256, 281, 33}, "Find First Street",
     "Find the first chosen street on the map.", {.up = kCity}},
    {CodeEntry, kPostalCode, {464, 176, 153, 57}, "Postal Code",
     "The postal code to search in.", {.down = kFindIntersection}},
    {PushButton, kFindIntersection, {328, 256, 289, 33}, "Find Intersection",
     "Find the intersection of the two chosen streets on the map.", {.up = kPostalCode}},
    {Title, kTitle, {}, "Find Streets"},
};
// clang-format on

class tFindStreetsScreen : public tWindow {
 public:
  explicit tFindStreetsScreen(const tWindowOrder& order) : tWindow(order, tSize{640, 312}) {
    events = {kStreetsEvent, kIntersectionsEvent};
  }

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    constexpr int kLongestCode = 7;
    entries = kFindStreetsSettings.Load();
    PostalCode().SetSegments({{tCharacterSet::BlankDigits, kLongestCode}});
    ShowEntries();
  }

  void OnEnt(bool pressed) override {
    const int id = Focus();
    if (IsEditing() || id == kFindStreet || id == kFindIntersection) return tWindow::OnEnt(pressed);
    if (pressed) return;
    const auto show = [this] { ShowEntries(); };
    if (id == kPostalCode) return AskForPostalCode();
    if (id != kCity)
      return AskForStreet(*this, id == kFirst ? entries.first : entries.second, show);
    AskForCity(*this, "Do you want to find streets only within a particular city?", entries.area,
               show);
  }

  void OnExit(bool pressed) override {
    tWindow::OnExit(pressed);
    if (!IsEditing()) ShowEntries();
  }

  void OnControlActivated(int id) override {
    id == kPostalCode ? TakePostalCode() : Find(id == kFindIntersection);
  }

  void OnTimer(int) override {
    if (auto streets = SearchBridge().streets.Take()) {
      busy.Close();
      streets->empty() ? ShowError(*this, "No streets found.")
                       : OpenStreetList(*this, std::move(*streets));
    }
    if (auto crossings = SearchBridge().intersections.Take()) {
      busy.Close();
      if (!crossings->empty()) return OpenIntersectionList(*this, std::move(*crossings));
      ShowError(*this, Tr("No intersections found."));
    }
  }

  void TakeEntries() override {
    kFindStreetsSettings.Save(entries);
    kFindStreetsSettings.Commit();
  }

  void OnHide() override {
    SearchBridge().streets.Cancel();
    SearchBridge().intersections.Cancel();
    busy.Close();
  }

 private:
  tCodeEntry& PostalCode() const { return Control<tCodeEntry>(kPostalCode); }

  void ShowEntries() {
    const tSearchArea& area = entries.area;
    Control<tNameEntry>(kFirst).SetText(FieldText(entries.first));
    Control<tNameEntry>(kSecond).SetText(FieldText(entries.second));
    Control<tNameEntry>(kCity).SetText(CityFieldText(area));
    PostalCode().SetText(area.anyPostalCode ? Tr("Any") : area.postalCode);
  }

  void AskForPostalCode() {
    AskEither(*this, "Do you want to find streets only within a particular postal code?", Tr("Yes"),
              Tr("No"), [this](bool wantsCode) {
                if (wantsCode) {
                  PostalCode().SetText(entries.area.postalCode);
                  return Edit(kPostalCode);
                }
                entries.area.anyPostalCode = true;
                ShowEntries();
              });
  }

  void TakePostalCode() {
    tSearchArea& area = entries.area;
    area.postalCode = PostalCode().GetText();
    area.postalCode.TrimRight();
    area.anyPostalCode = area.postalCode.IsEmpty();
    ShowEntries();
  }

  /** The search goes on when the user takes the box away. */
  void Find(bool isIntersection) {
    const auto& [first, second, area, texts, flags] = entries;
    if (!first.isChosen) {
      ShowError(*this, Tr("The first street selection has not been set."));
    } else if (!isIntersection) {
      Await(SearchBridge().RequestStreetLocalities(first.street, area),
            Tr("Finding street.  Please wait."));
    } else if (!second.isChosen) {
      ShowError(*this, Tr("The second street selection has not been set."));
    } else {
      Await(SearchBridge().RequestIntersection(first.street.name, second.street.name, area),
            Tr("Finding street intersection.  Please wait."));
    }
  }

  void Await(bool isAsked, const tString& text) {
    if (CheckAsked(*this, isAsked)) busy.Show(*this, text);
  }

  tFindStreetsSettings entries;
  tBusyBox busy;
};

}  // namespace

void AddFindStreetsScreen() { AddWindow<tFindStreetsScreen>(kFindStreetsDialog); }
