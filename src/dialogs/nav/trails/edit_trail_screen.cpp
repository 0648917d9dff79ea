#include "dialogs/nav/trails/edit_trail_screen.h"

#include "core/text/translate.h"
#include "dialogs/nav/common/boxes.h"
#include "dialogs/nav/common/wpt_again.h"
#include "dialogs/nav/map_dialogs.h"
#include "dialogs/nav/routes/edit_route_screen.h"
#include "nav/gps/gps.h"
#include "nav/map_search.h"
#include "nav/navigator/navigator.h"
#include "nav/navigator/trail_drawing.h"
#include "nav/route_points.h"
#include "ui/toolkit/check_box.h"
#include "ui/toolkit/code_entry.h"
#include "ui/toolkit/drop_down_list.h"
#include "ui/toolkit/name_entry.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/number_entry.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/window_factory.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/trail_recording.h"

namespace {

using enum tControlKind;
enum { kName, kColour, kPattern, kLength, kDelete, kNavigate, kActive, kVisible, kTitle, kPreview };

// clang-format off
constexpr tControlTemplate kControls[] = {
    {Title, kTitle, {}, "Edit Trail"},
    {NameEntry, kName, {24, 40, 217, 57}, "Name", "Enter a name for the trail.",
     {kName, kColour, kName, kDelete}},
    {DropDownList, kColour, {24, 108, 217, 57}, "Color", "", {kName, kPattern, kColour, kNavigate}},
    {CodeEntry, kPattern, {24, 176, 217, 57}, "Pattern", "", {kColour, kLength, kPattern, kActive}},
    {NumberEntry, kLength, {24, 244, 217, 57}, "Maximum Points",
     "Sets the maximum number of points this trail can hold.",
     {kPattern, kLength, kLength, kVisible}},
    {PushButton, kDelete, {276, 60, 225, 33}, "Delete Trail", "Delete this trail.",
     {kDelete, kNavigate, kName, kDelete}},
    {PushButton, kNavigate, {276, 116, 225, 33}, "Navigate", "Create a route to follow this trail.",
     {kDelete, kActive, kColour, kNavigate}},
    {CheckBox, kActive, {280, 176, 217, 25}, "Active",
     "Sets this trail to be the active trail. New trail points will be added to the active trail.",
     {kNavigate, kVisible, kPattern, kActive}},
    {CheckBox, kVisible, {280, 216, 217, 25}, "Visible", "Sets this trail to draw on the map.",
     {kActive, kVisible, kPattern, kVisible}},
    {GroupBox, kPreview, {280, 252, 205, 53}, "Trail Preview"},
};

/** The first entries of the palette. */
constexpr const char* kColourNames[] = {
    "Black", "Blue", "Green", "Cyan", "Red", "Magenta", "Yellow", "Light Gray", "Dark Gray",
    "Light Blue", "Light Green", "Light Cyan", "Light Red", "Light Magenta", "Light Yellow", "White",
};
// clang-format on

constexpr int kLongestName = 20;
constexpr int kPatternLength = 16;
/** So many presses of ZIN have the simulator sail the trail, for showing the unit in a shop. On board,
 *  where a receiver is heard, nothing takes the real position away. */
constexpr int kPressesForReplay = 5;

class tEditTrailScreen : public tWindow {
 public:
  explicit tEditTrailScreen(const tWindowOrder& order)
      : tWindow(order, tSize{513, 321}),
        trail(SubjectOf<tTrailToShow>(order).trail),
        onStored(SubjectOf<tTrailToShow>(order).onStored) {
    events = {kTrailRouteEvent};
  }

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    const bool isNew = trail == kNoItem;
    if (isNew && store->GetTrailCount() >= store->GetTrailLimit()) {
      Discard();
      CheckStored(*this, kRefused, tStoredItem::Trail);
    }
    auto& name = Control<tNameEntry>(kName);
    name.SetFormat(kLongestName);
    name.SetText(isNew ? store->GetDefaultTrailName() : store->GetTrailName(trail));
    auto& length = Control<tNumberEntry>(kLength);
    length.SetFormat(0, 9999);
    length.SetValue(isNew ? tTrailList::kUsualMaxPoints : store->GetTrailMaxPoints(trail));
    shownLength = length.GetValue();
    ShowStyle(store->GetTrailStyle(trail));
    wasRecorded = Navigator().trail.Extends(trail);
    Control<tCheckBox>(kActive).SetChecked(wasRecorded);
    Control<tCheckBox>(kVisible).SetChecked(isNew || store->GetTrailVisible(trail));
    Control(kNavigate).SetEnabled(!isNew && store->GetTrailPointCount(trail) > 0);
  }

  void OnControlActivated(int id) override {
    if (id == kDelete) AskFirst(*this, Tr("Delete this trail?"), [this] { Delete(); });
    if (id != kNavigate) return;
    const int room = store->GetWaypointLimit() - store->GetWaypointCount();
    if (!CheckAsked(*this, MapSearch().RequestTrailRoute(trail, room))) return;
    busy.Show(*this, Tr("Creating a route from the trail. Please wait."));
  }

  void OnTimer(int event) override {
    if (event != kTrailRouteEvent || IsClosing() || !busy.Close()) return;
    const auto points = MapSearch().TakeTrailRoute();
    if (points.empty()) return Beep();
    Close();
    const tStoredRoute made =
        StoreRoute("(" + store->GetTrailName(trail) + ")", points, GPS().Utc());
    if (made.route != kNoItem) EditRoute(*this, made.route);
    CheckStored(*this, made.routeResult, tStoredItem::Route);
    CheckStored(*this, made.pointResult, tStoredItem::Waypoint);
  }

  void OnHide() override { busy.Close(); }

  void OnZoomIn(bool pressed) override {
    if (pressed || trail == kNoItem || GPS().IsReceiverDataPresent()) return;
    if (++zoomPresses < kPressesForReplay) return;
    Navigator().StartTrailReplay(trail);
    Close();
  }

  void TakeEntries() override {
    if (CheckStored(*this, Store(), tStoredItem::Trail) && onStored) onStored(trail);
    TellOthers();
  }

  void Draw() override {
    Paint();
    const tRect box = Control(kPreview).GetRect();
    const int y = (box.top + box.bottom) / 2 + 6, left = box.left + 10, right = box.right - 10;
    Canvas().PushState();
    Canvas().DrawLine(left, y, right, y, SetTrailStyle(Canvas(), Style()));
    for (const int x : {left, right}) Canvas().DrawCircle(x, y, 3, kDisc);
    Canvas().PopState();
    DrawControls();
  }

 private:
  void ShowStyle(const tTrailStyle& style) {
    auto& colours = Control<tDropDownList>(kColour);
    for (const char* name : kColourNames) colours.AddItem(Tr(name));
    colours.SetSelection(style.colour < colours.GetCount() ? style.colour : DefaultTrailColor());
    tString stars;
    for (int i = 0; i < kPatternLength; ++i) stars += tUnit(style.pattern >> i & 1 ? '*' : ' ');
    Control<tCodeEntry>(kPattern).SetSegments({{tCharacterSet::BlankStar, kPatternLength}});
    Control<tCodeEntry>(kPattern).SetText(stars);
  }

  tTrailStyle Style() const {
    const tString stars = Control<tCodeEntry>(kPattern).GetText();
    unsigned pattern = 0;
    for (int i = 0; i < std::min(stars.Length(), kPatternLength); ++i) {
      if (stars[i] != tUnit(' ')) pattern |= 1U << i;
    }
    return {static_cast<std::uint16_t>(pattern),
            static_cast<std::uint8_t>(Control<tDropDownList>(kColour).GetSelection())};
  }

  tStoreResult Store() {
    tStoreResult result = trail == kNoItem ? store->AddTrail(trail) : kStored;
    if (result != kStored) return result;
    const bool isActive = Control<tCheckBox>(kActive).IsChecked();
    const bool isLeft = !isActive && wasRecorded;
    // The recorder begins another then. Without room for it nothing would lead the boat home.
    const bool hasNext = store->GetTrailCount() < store->GetTrailLimit();
    if (isLeft && hasNext) kActiveTrail.Save({});
    result = store->SetTrailName(trail, Control<tNameEntry>(kName).GetText());
    if (result != kStored) return result;
    // The entry is a digit short of the longest trail, which must not lose a point by being seen. Who
    // enters 0 wants no limit, not a trail without points.
    const int length = Control<tNumberEntry>(kLength).GetValue();
    if (length != shownLength && length > 0) store->SetTrailMaxPoints(trail, length);
    store->SetTrailVisible(trail, Control<tCheckBox>(kVisible).IsChecked());
    store->SetTrailStyle(trail, Style());
    result = store->SaveTrail(trail);
    if (result == kStored && isActive && !wasRecorded) Record();
    if (result == kStored && isLeft && !hasNext) return kRefused;
    return result;
  }

  void Record() const {
    kActiveTrail.Save({trail});
    tTrailRecording recording = kTrailRecording.Load();
    recording.on = true;
    kTrailRecording.Save(recording);
    kTrailRecording.Commit();
  }

  void Delete() {
    Discard();
    store->DeleteTrail(trail);
    kActiveTrail.Save(kActiveTrail.Load());  // the recorder lets go of it
    TellOthers();
  }

  static void TellOthers() {
    kActiveTrail.Commit();
    System().PostEvent(kUserDataEvent);
    Shell().NotifyDisplaySettingsChanged();
  }

  const tDataStorageProxy store = {};
  int trail;
  const std::function<void(int trail)> onStored;
  int shownLength = 0;
  bool wasRecorded = false;
  int zoomPresses = 0;
  tBusyBox busy;
};

}  // namespace

void AddEditTrailScreen() { AddWindow<tWptAgain<tEditTrailScreen>>(kEditTrailDialog); }
