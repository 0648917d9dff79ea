#include "dialogs/nav/finds/exit_info_screen.h"

#include "core/text/translate.h"
#include "dialogs/nav/common/show_on_map.h"
#include "dialogs/nav/common/wpt_again.h"
#include "dialogs/nav/finds/exit_service_screen.h"
#include "dialogs/nav/finds/finds.h"
#include "dialogs/nav/finds/place_texts.h"
#include "dialogs/nav/map_dialogs.h"
#include "map/database/at5/point_feature.h"
#include "map/database/info_record.h"
#include "nav/navigator/navigator.h"
#include "ui/toolkit/column_list.h"
#include "ui/toolkit/popup.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/text_view.h"
#include "ui/toolkit/window_factory.h"

namespace {

enum { kGoTo, kFindOnMap, kServices, kDescription };
constexpr tControlTemplate kControls[] = {
    {tControlKind::PushButton, kGoTo, {24, 160, 185, 33}, "Go To Exit"},
    {tControlKind::PushButton, kFindOnMap, {224, 160, 201, 33}, "Find On Map"},
    {tControlKind::ColumnList, kServices, {24, 208, 593, 249}, "Services", "", {.up = kGoTo}},
    {tControlKind::TextView, kDescription, {24, 32, 593, 113}},
};
constexpr tSize kSize{640, 480};

class tExitInfoScreen : public tWindow {
 public:
  /** For the exit under the cursor of a map. */
  explicit tExitInfoScreen(const tWindowOrder& order) : tWindow(order, kSize) {
    const tSharedHandle details = SubjectOf<tExitToShow>(order).details;
    if (const auto* shown = InfoOf<tExitDetails>(details)) exit = *shown;
  }
  tExitInfoScreen(const tRef<tWindow>& parent, tHighwayExit exit, tCategoryChoice choice)
      : tWindow(parent, kExitInfoDialog, kSize), exit(std::move(exit)), choice(std::move(choice)) {}

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    constexpr int kLineHeight = 25;
    SetTitle(Highway() + " " + Exit());
    if (choice.IsPicker()) {
      Control(kGoTo).SetLabel(choice.label);
      SetHelp(kGoTo, choice.help);
    }
    for (const int button : {kGoTo, kFindOnMap}) Control(button).SetEnabled(bool(exit.object));

    auto& description = Control<tTextView>(kDescription);
    description.SetLineHeight(kLineHeight);
    description.AddText(exit.highway);
    const tString& mile = exit.description;
    if (!mile.IsEmpty() && mile != "0") description.AddText(ExitText({}, mile));

    Services().AddColumn({.to = 564});
    for (const tExitService& service : exit.services) Services().AddCell(0, service.name);
    if (exit.services.empty()) Services().AddCell(0, Tr("None"));
  }

  void OnControlActivated(int id) override {
    if (id == kFindOnMap) return ShowOnMap(*this, choice, exit.position, exit.object);
    if (choice.IsPicker()) return AnswerChoice(*this, choice, {exit.position, PlaceName()});
    CloseDialogChain();
    Navigator().GoToMapObject(tLatLon(exit.position), PlaceName());
    Shell().NotifyDisplaySettingsChanged();
  }

  void OnItemChosen(int) override {
    if (exit.services.empty()) return Beep();
    OpenExitService(*this, exit.services[Services().Selection()],
                    {Highway(), Exit(), exit.highway});
  }

  void OnExit(bool pressed) override {
    if (!pressed) Close();
  }

 private:
  tColumnList& Services() const { return Control<tColumnList>(kServices); }
  tString Highway() const { return HighwayText(exit.highwayKey); }
  tString Exit() const { return ExitText(exit.name, exit.description); }

  /** The buttons that need it are only there with the object. */
  tString PlaceName() const {
    return ExitPlaceName(HighwayText(exit.highwayKey, tLanguage::English),
                         InfoOf(exit.object)->name);
  }

  tHighwayExit exit;
  tCategoryChoice choice;
};

}  // namespace

void OpenExitInfo(tWindow& parent, const tHighwayExit& exit, const tCategoryChoice& choice) {
  OpenPopup<tExitInfoScreen>(tRef<tWindow>(&parent), exit, choice);
}

tString ExitText(const tString& number, const tString& mile) {
  return number.IsEmpty() ? Tr("Mile") + " " + mile : Tr("Exit##of a highway") + " " + number;
}

tString HighwayText(const tMapSearchKey& highway, tLanguage language) {
  constexpr std::pair<const char*, const char*> kSigns[] = {{" (Interstate)", "I-"},
                                                            {" (State Highway)", "SH "}};
  const tString text = StreetText(highway, language);
  for (const auto& [kind, sign] : kSigns) {
    if (const int at = text.FindString(kind); at > 0) return sign + text.Mid(0, at - 1);
  }
  return text;
}

void AddExitInfoScreen() { AddWindow<tWptAgain<tExitInfoScreen>>(kExitInfoDialog); }
