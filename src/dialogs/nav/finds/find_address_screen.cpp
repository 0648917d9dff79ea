#include <array>

#include "core/settings_record.h"
#include "core/text/translate.h"
#include "dialogs/nav/common/boxes.h"
#include "dialogs/nav/finds/finds.h"
#include "dialogs/nav/finds/found_lists.h"
#include "dialogs/nav/finds/questions.h"
#include "map/search/search_bridge.h"
#include "ui/toolkit/name_entry.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/number_entry.h"
#include "ui/toolkit/window_factory.h"

namespace {

struct tFindAddressSettings {
  int number = -1;
  tStreetField street;
  /** Its postal code is no part of the record. */
  tSearchArea area;
  std::array<tString, 4> unusedTexts;
  std::array<bool, 2> unusedFlags = {};

  void Fields(auto& record) {
    record.Int32(number).Part(street).Bool(area.anyLocality);
    LocalityFields(record, area.locality);
    record.Text(unusedTexts).Bool(unusedFlags);
  }
};
constexpr tSettingsRecord<tFindAddressSettings> kFindAddressSettings{
    .number = 78, .whenMissing = tSettingsRecord<tFindAddressSettings>::WriteAndCommit};

enum { kNumber, kStreet, kCity, kFind, kTitle };
using enum tControlKind;
// clang-format off
constexpr tControlTemplate kControls[] = {
    {NumberEntry, kNumber, {24, 32, 145, 57}, "Address", "The address number to find."},
    {NameEntry, kStreet, {24, 104, 593, 57}, "Street",
     "The street of the address to find."},
    {NameEntry, kCity, {24, 176, 593, 57}, "City", "The city of the address to find."},
    {PushButton, kFind, {24, 256, 201, 33}, "Find Address",
     "Find the street address specified."},
    {Title, kTitle, {}, "Find Address"},
};
// clang-format on

class tFindAddressScreen : public tWindow {
 public:
  explicit tFindAddressScreen(const tWindowOrder& order) : tWindow(order, tSize{640, 313}) {
    events = {kAddressesEvent};
  }

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    constexpr int kHighestNumber = 999999;
    entries = kFindAddressSettings.Load();
    Number().SetLeftAligned(true);
    Number().SetFormat(0, kHighestNumber);
    Number().SetValue(entries.number);
    ShowEntries();
  }

  void OnEnt(bool pressed) override {
    if (Focus() != kStreet && Focus() != kCity) return tWindow::OnEnt(pressed);
    if (pressed) return;
    const auto show = [this] { ShowEntries(); };
    if (Focus() == kStreet) return AskForStreet(*this, entries.street, show);
    AskForCity(*this, "Do you want to find addresses only within a particular city?", entries.area,
               show);
  }

  void OnControlActivated(int id) override {
    if (id != kFind) return;
    if (!entries.street.isChosen) {
      return ShowError(*this, Tr("The street has not been chosen."));
    }
    Save();
    const tAddressQuery query{entries.number, entries.street.street,
                              entries.area.anyLocality ? tLocality() : entries.area.locality};
    if (!CheckAsked(*this, SearchBridge().RequestAddressSearch(query))) return;
    busy.Show(*this, Tr("Finding street address.  Please wait."),
              [] { SearchBridge().addresses.Cancel(); });
  }

  void OnTimer(int) override {
    auto found = SearchBridge().addresses.Take();
    if (!found) return;
    busy.Close();
    if (!found->empty()) return OpenAddressList(*this, std::move(*found));
    ShowError(*this, Tr("The address could not be found."));
  }

  void TakeEntries() override { Save(); }

  void OnHide() override {
    SearchBridge().addresses.Cancel();
    busy.Close();
  }

 private:
  tNumberEntry& Number() const { return Control<tNumberEntry>(kNumber); }

  void ShowEntries() {
    Control<tNameEntry>(kStreet).SetText(FieldText(entries.street));
    Control<tNameEntry>(kCity).SetText(CityFieldText(entries.area));
  }

  void Save() {
    entries.number = Number().GetValue();
    kFindAddressSettings.Save(entries);
    kFindAddressSettings.Commit();
  }

  tFindAddressSettings entries;
  tBusyBox busy;
};

}  // namespace

void AddFindAddressScreen() { AddWindow<tFindAddressScreen>(kFindAddressDialog); }
