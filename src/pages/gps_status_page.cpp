#include "pages/gps_status_page.h"

#include <algorithm>
#include <cmath>

#include "core/geo/rounding.h"
#include "core/kernel_lock.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "graphics/graphics.h"
#include "host/clock.h"
#include "kernel/host/device_model.h"
#include "nav/gps/gps.h"
#include "nav/present.h"
#include "ui/shell/groupmanager/shell_settings.h"
#include "ui/toolkit/menu_item_names.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window_names.h"

namespace {

constexpr int kPressesToLeadOn = 3;

constexpr int kTextFont = 13;
constexpr int kCorrectionsIcon = 169;

// Places on the picture.
constexpr int kPictureWidth = 525;
constexpr tScreenPoint kZenith{205, 215};
constexpr int kHorizon = 165;  // pixels from the zenith
constexpr tRect kFirstLamp{426, 46, 505, 74};
constexpr int kLampPitch = 39;
constexpr tRect kFirstSignal{19, 430, 46, 561};
constexpr int kSignalPitch = 42;
constexpr tScreenPoint kCorrectionsNote{400, 375};
constexpr int kNoticeTop = 500;

tLogicalColour ColourOf(const tShownSatellite& satellite) {
  return satellite.used ? kColourSatelliteUsed : kColourSatelliteUnused;
}

/** Instead of satellites. */
tString WhyThereAreNone() {
  constexpr int kTimeToAnswerMs = 10000;
  if (GPS().IsReceiverDataPresent()) return Tr("Searching for\nSatellites");
  if (kSerialPortSettings.Load().HasExternalGps()) return Tr("Waiting for NMEA\nGPS serial data");
  if (host::TheClock().Milliseconds() <= kTimeToAnswerMs) return {};
  return Tr("GPS Module\nNot Responding");
}

/** For the factory, where nobody reads anything but English. */
tString TestResult() {
  const bool responds = GPS().IsReceiverDataPresent();
  return responds ? "GPSBurnintest:\nResponding" : "GPSBurnintest:\nNot Responding";
}

}  // namespace

tGpsStatusPage::tGpsStatusPage(const tWindowOrder& order)
    : tWindow(order, order.key == kDialog ? tWindowOrder().place : order.place) {
  events = {kBlinkEvent, kSatellitesEvent, kNavigationEvent};
}

tScreenPoint tGpsStatusPage::At(tScreenPoint onPicture) const {
  const int margin = std::max(0, (Place().Width() - kPictureWidth) / 2);
  return {Place().left + margin + onPicture.x, Place().top + onPicture.y};
}

void tGpsStatusPage::Open() { SetTitle(Tr("Satellites")); }

// ---- keys

void tGpsStatusPage::OnUp(bool pressed) {
  tWindow::OnUp(pressed);
  if (pressed && ++upPresses >= kPressesToLeadOn) Shell().OpenWindow(kInitializeGpsDialog);
}

void tGpsStatusPage::OnDown(bool pressed) {
  tWindow::OnDown(pressed);
  if (!pressed && ++downAndRightPresses >= kPressesToLeadOn)
    Shell().OpenWindow(kSatelliteListDialog);
}

void tGpsStatusPage::OnRight(bool pressed) {
  tWindow::OnRight(pressed);
  if (!pressed && ++downAndRightPresses >= kPressesToLeadOn)
    Shell().OpenWindow(kGpsSimulatorDialog);
}

void tGpsStatusPage::OnExit(bool pressed) {
  if (Key() == kDialog) {
    if (!pressed) Close();
  } else if (pressed) {
    Beep();
  }
}

void tGpsStatusPage::BuildPageMenu() {
  constexpr struct {
    int item, order;
  } kItems[] = {{kInitializeGpsItem, 400}, {kGpsAutoSearchItem, 401}, {kTrackSmoothingItem, 407}};
  for (const auto& [item, order] : kItems) {
    Shell().AddPageMenuItem({kMenuItemWindow, item}, order);
  }
}

// ---- the picture

void tGpsStatusPage::Draw() {
  Paint();
  KernelSafePoint();
  Canvas().PushState();
  Canvas().SelectFont(kTextFont);
  DrawSky();
  const tPresent now = PresentNow();
  if (now.nav.fix.simulated) {
    DrawNotice(Tr("Simulating"));
  } else if (GPS().IsGpsOff()) {
    DrawNotice(Tr("GPS Off"));
  } else {
    DrawReception(now.nav.fix, ShownSatellites(now.satellites));
  }
  Canvas().PopState();
}

void tGpsStatusPage::DrawReception(const tGpsFix& fix,
                                   const std::vector<tShownSatellite>& satellites) {
  DrawLamps(fix);
  for (std::size_t i = 0; i < satellites.size(); ++i) {
    DrawSignal(satellites[i], static_cast<int>(i));
    DrawInSky(satellites[i]);
    KernelSafePoint();
  }
  if (kTestsSetting.Load().on) {
    DrawNotice(TestResult());
  } else if (satellites.empty() && !fix.valid) {  // some on the network name none
    DrawNotice(WhyThereAreNone());
  }
  if (fix.differential) DrawCorrections(fix.differentialMode);
}

void tGpsStatusPage::DrawSky() {
  tCanvas& canvas = Canvas();
  const auto [x, y] = At(kZenith);
  canvas.SetLogicalColor(kSlotLine, kColourText);
  canvas.SetLogicalColor(kSlotFill, kColourPage);
  canvas.DrawCircle(x, y, kHorizon, kDiscOutlined);

  constexpr int kReach = kHorizon - 1;
  const int slant = RoundToInt32(kReach / std::sqrt(2.0));
  canvas.SetLogicalColor(kSlotLine, kColourSkyCross);
  canvas.DrawVLine(x, y - kReach, y + kReach);
  canvas.DrawHLine(x - kReach, y, x + kReach);
  canvas.DrawLine(x - slant, y - slant, x + slant, y + slant);
  canvas.DrawLine(x - slant, y + slant, x + slant, y - slant);
  canvas.DrawCircle(x, y, kHorizon / 2);

  constexpr int kOutside = kHorizon + 4;
  constexpr struct {
    tDirection direction;
    int x, y, flags;
  } kLetters[] = {{tDirection::North, 0, -kOutside, kTextCentred | kTextBaseline},
                  {tDirection::South, 0, kOutside, kTextCentred | kTextRowTop},
                  {tDirection::East, kOutside, 0, kTextCapMiddle},
                  {tDirection::West, -kOutside, 0, kTextCapMiddle | kTextRight}};
  for (const auto& letter : kLetters) {
    const tString text(DirectionLetter(letter.direction));
    canvas.DrawText(x + letter.x, y + letter.y, text, letter.flags);
  }
}

void tGpsStatusPage::DrawLamps(const tGpsFix& fix) {
  const struct {
    const char* name;
    bool isLit;
  } lamps[] = {{"2D", fix.valid && !fix.is3D},
               {"3D", fix.valid && fix.is3D},
               {"WAAS", fix.valid && fix.differential}};
  tCanvas& canvas = Canvas();
  canvas.PushState();
  tScreenPoint corner = At({kFirstLamp.left, kFirstLamp.top});
  for (const auto& [name, isLit] : lamps) {
    const tRect lamp = tRect::At(corner, {kFirstLamp.Width(), kFirstLamp.Height()});
    canvas.SetLogicalColor(kSlotFill, isLit ? kColourStatusOn : kColourStatusOff);
    canvas.SetLogicalColor(kSlotText, isLit ? kColourStatusOnFrame : kColourStatusOffFrame);
    canvas.DrawBox(lamp, kBoxRaised);
    canvas.DrawText((lamp.left + lamp.right + 1) / 2, (lamp.top + lamp.bottom) / 2, name,
                    kTextOnPoint);
    corner.y += kLampPitch;
  }
  canvas.PopState();
}

void tGpsStatusPage::DrawInSky(const tShownSatellite& satellite) {
  if (satellite.elevation <= 0) return;
  const double fromZenith = (1 - satellite.elevation / kHalfPi) * kHorizon;
  auto [x, y] = At(kZenith);
  x += RoundToInt32(std::sin(satellite.azimuth) * fromZenith);
  y -= RoundToInt32(std::cos(satellite.azimuth) * fromZenith);
  if (satellite.IsAugmentation()) return Canvas().DrawIcon(x, y, kCorrectionsIcon, true);
  Canvas().PushState();
  Canvas().SetLogicalColor(kSlotText, ColourOf(satellite));
  Canvas().DrawText(x, y, IntText(satellite.prn), kTextCentred | kTextMiddle | kTextOutlined);
  Canvas().PopState();
}

void tGpsStatusPage::DrawSignal(const tShownSatellite& satellite, int place) {
  constexpr int kAbove = 10, kBelow = 3, kIconBelow = 11;
  tCanvas& canvas = Canvas();
  const tScreenPoint corner = At({kFirstSignal.left + place * kSignalPitch, kFirstSignal.top});
  const tRect frame = tRect::At(corner, {kFirstSignal.Width(), kFirstSignal.Height()});
  const int middle = (frame.left + frame.right + 1) / 2;

  canvas.PushState();
  canvas.SetLogicalColor(kSlotLine, kColourSatelliteFrame);
  canvas.SetLogicalColor(kSlotFill, kColourPage);
  canvas.DrawBox(frame, kBoxCallout);
  tRect bar = frame.Shrunk(1);
  bar.top = bar.bottom + 1 - RoundToInt32(satellite.Strength() * bar.Height());
  canvas.SetLogicalColor(kSlotFill, ColourOf(satellite));
  if (!bar.IsEmpty()) canvas.DrawBox(bar);
  canvas.PopState();

  if (satellite.corrected) canvas.DrawIcon(middle, frame.top - kAbove, kCorrectionsIcon, true);
  if (satellite.IsAugmentation()) {
    canvas.DrawIcon(middle, frame.bottom + kIconBelow, kCorrectionsIcon, true);
  } else {
    canvas.DrawText(middle, frame.bottom + kBelow, IntText(satellite.prn),
                    kTextCentred | kTextRowTop);
  }
}

void tGpsStatusPage::DrawCorrections(tDifferentialMode mode) {
  constexpr int kFont = 11, kNarrowest = 100, kBesideIcon = 15, kEdge = 5;
  const bool isSatellite = mode == tDifferentialMode::Satellite;
  const auto [x, y] = At(kCorrectionsNote);
  const int left = x + kBesideIcon;
  tString text;
  tSize size;
  tGraphics::WrapText(kFont, Tr(isSatellite ? "WAAS Corrections" : "DGPS Corrections"),
                      std::max(kNarrowest, Place().right - kEdge - left), text, size);
  Canvas().DrawIcon(x, y, kCorrectionsIcon, true);
  Canvas().SelectFont(kFont);
  Canvas().DrawText(left, y, text, kTextMiddle);
}

void tGpsStatusPage::DrawNotice(const tString& text) {
  Canvas().DrawText((Place().left + Place().right + 1) / 2, Place().top + kNoticeTop, text,
                    kTextCentred);
}
