#include "dialogs/nav/finds/exit_service_screen.h"

#include <algorithm>

#include "core/text/translate.h"
#include "dialogs/nav/finds/place_texts.h"
#include "ui/toolkit/popup.h"
#include "ui/toolkit/text_view.h"
#include "ui/toolkit/window_names.h"

namespace {

enum { kAmenities, kPlace };
constexpr tControlTemplate kControls[] = {
    {tControlKind::TextView, kAmenities, {24, 176, 353, 209}, "Amenities"},
    {tControlKind::TextView, kPlace, {24, 32, 353, 129}},
};

struct tSide {
  char letter;
  const char* beside;
  const char* travelling;
};
constexpr tSide kSides[] = {{'N', "North of %s", "Travelling North"},
                            {'S', "South of %s", "Travelling South"},
                            {'E', "East of %s", "Travelling East"},
                            {'W', "West of %s", "Travelling West"}};

std::vector<tString> PlaceLines(const tExitService& service, const tExitTexts& exit) {
  constexpr int kLetter = 0x7F;
  const tSide* side = std::ranges::find(kSides, service.kind & kLetter, &tSide::letter);
  const bool isKnown = side != std::end(kSides);
  const bool isOnHighway = service.kind & ~kLetter;
  const tString title = exit.highway + " " + exit.exit;
  if (isOnHighway) return {exit.leadsTo, title, isKnown ? Tr(side->travelling) : tString()};
  return {service.name, isKnown ? Tr(side->beside, {exit.highway}) : exit.highway, title};
}

class tExitServiceScreen : public tWindow {
 public:
  tExitServiceScreen(const tRef<tWindow>& parent, tExitService service, tExitTexts exit)
      : tWindow(parent, kExitServiceDialog, tSize{401, 409}),
        service(std::move(service)),
        exit(std::move(exit)) {}

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    SetTitle(service.text.IsEmpty() ? Tr("Service") : CategoryText(service.text));
    Write(kPlace, PlaceLines(service, exit));
    Write(kAmenities, service.texts.empty() ? std::vector{Tr("None")} : service.texts);
  }

  void OnEnt(bool pressed) override { OnExit(pressed); }

 private:
  void Write(int id, const std::vector<tString>& lines) {
    constexpr int kLineHeight = 25;
    auto& view = Control<tTextView>(id);
    view.SetLineHeight(kLineHeight);
    for (const tString& line : lines) view.AddText(line);
  }

  const tExitService service;
  const tExitTexts exit;
};

}  // namespace

void OpenExitService(tWindow& parent, const tExitService& service, const tExitTexts& exit) {
  OpenPopup<tExitServiceScreen>(tRef<tWindow>(&parent), service, exit);
}
