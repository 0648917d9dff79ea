// Pictures of all that the instrument draws with, to be looked at after a change of a font, an
// icon, a colour or a style: specimen FOLDER writes them there, in each display mode.

#include <array>
#include <cmath>
#include <filesystem>
#include <iostream>
#include <string>

#include "bench/picture_file.h"
#include "core/text/string.h"
#include "graphics/callout.h"
#include "graphics/canvas.h"
#include "graphics/display.h"
#include "graphics/graphics.h"
#include "graphics/look.h"

namespace {

constexpr tSize kScreen{800, 600};

void ClearPage(tCanvas& c, int ground = kColourPage) {
  c.SetClipRect(0, 0, kScreen.width, kScreen.height);
  c.SetRestingColours();
  c.SetLogicalColor(kSlotFill, ground);
  c.DrawBox(0, 0, kScreen.width - 1, kScreen.height - 1);
  c.SetLogicalColor(kSlotFill, kColourWindow);
  c.SelectFont(12);
  c.SelectIconSet(0);
}

void Label(tCanvas& c, int x, int y, const std::string& text) {
  c.SelectFont(9);
  c.DrawText(x, y, text);
}

void BoxStyles(tCanvas& c) {
  ClearPage(c);
  for (int style = 0; style < kBoxStyles; ++style) {
    const int x = 12 + style % 5 * 158, y = 10 + style / 5 * 98;
    c.DrawBox(x, y, x + 140, y + 60, style);
    c.SelectFont(12);
    const int flags = style == kBoxSelected         ? kTextSelected
                      : style == kBoxSelectedBehind ? kTextSelected | kTextNotInFront
                                                    : kTextPlain;
    c.DrawText(x + 70, y + 30, "Depth 12.5", kTextOnPoint | flags);
    Label(c, x, y + 64, std::to_string(style));
  }
  DrawTextCallout(tRef<tCanvas>(&c), "Sets the display contrast.", {640, 540, 700, 560});
  c.SetClipRect(0, 0, kScreen.width, kScreen.height);
}

void LinesAndFigures(tCanvas& c) {
  ClearPage(c);
  c.SetLineScale(7);
  c.SetLineExtent(4);
  for (int style = 0; style < 19; ++style) {
    const int y = 14 + style * 22;
    c.SetFillPattern(0x0FF0, 16);
    c.SetColor(kSlotGap, style == kLinePatterned2 ? int(kLightYellow) : kNoColour);
    c.DrawLine(40, y, 150, y, style);
    c.DrawLine(150, y, 260, y + 14, style);
    c.DrawLine(260, y + 14, 275, y - 10, style);
    Label(c, 10, y - 6, std::to_string(style));
  }
  c.SetColor(kSlotGap, kNoColour);
  c.SetLogicalColor(kSlotFill, kColourHintGround);
  for (int style = 0; style < 8; ++style) {
    const int x = 330 + style % 4 * 115, y = 60 + style / 4 * 110;
    c.DrawCircle(x, y, 40, style);
    c.DrawCircle(x + 52, y - 30, 3, style);
    Label(c, x - 6, y - 6, std::to_string(style));
  }
  c.DrawEllipse(340, 280, 50, 20, kDiscOutlined);
  c.SetFillPattern(0x0FF00FF0, 4);
  c.DrawArc(440, 280, 480, 280, 440, 320, kLinePatterned1);
  c.DrawArc(440, 280, 440, 240, 400, 280, kLine3);
  c.FillRingSector(560, 290, 30, 50, 225, 90);
  c.FillSector(690, 290, 0, 60, -40, 60, {690, 290}, 50);
  const std::array<tScreenPoint, 3> right = {{{0, -26}, {20, 16}, {0, 8}}};
  const std::array<tScreenPoint, 3> left = {{{0, 8}, {-20, 16}, {0, -26}}};
  for (int i = 0; i < 8; ++i) {
    const tScreenPoint at(330 + i * 55, 390);
    for (const int style : {kTriangleRimmed, kTriangleOutlined}) {
      c.FillTriangle(right, style, i * 22, at);
      c.FillTriangle(left, style, i * 22, at);
    }
  }
  // Fixed colours under each other's lines, as on a map.
  c.SetColor(kSlotFill, kMapWater);
  c.DrawBox(300, 440, 780, 590);
  c.SetColor(kSlotFill, kMapLand);
  c.BeginPolygon();
  c.BeginContour();
  for (const auto& p : {tScreenPoint{320, 590},
                        {360, 500},
                        {430, 470},
                        {520, 520},
                        {600, 450},
                        {700, 480},
                        {760, 590}}) {
    c.AddPolygonPoint(p.x, p.y);
  }
  c.ClosePolygon();
  c.BeginContour();
  for (const auto& p : {tScreenPoint{600, 520}, {650, 510}, {640, 560}})
    c.AddPolygonPoint(p.x, p.y);
  c.FillPolygon();
  c.SetLogicalColor(kSlotText, kColourMapText);
  c.SetLogicalColor(kSlotTextOutline, kColourMapTextOutline);
  c.SelectFont(11);
  c.DrawText(430, 540, "Sandy Bay", kTextOnPoint | kTextOutlined, 20);
  c.DrawText(560, 480, "Long Island", kTextOnPoint | kTextOutlined, -30);
  c.DrawText(330, 520, "Up", kTextOnPoint, 90);
}

void Fonts(tCanvas& c, int from, int to) {
  ClearPage(c);
  int x = 8, y = 4;
  for (int font = from; font <= to; ++font) {
    const int height = tGraphics::GetFontMetrics(font).height;
    if (y + height > kScreen.height) {
      y = 4;
      x += 400;
    }
    c.SelectFont(font);
    c.DrawText(x, y,
               tString(std::to_string(font)) + tString(" Wypt 0123456789° Hôtel Ålesund Říp"));
    y += height + 3;
  }
}

void TextFlags(tCanvas& c) {
  ClearPage(c);
  const struct {
    int flags;
    const char* name;
  } places[] = {{0, "0"},       {1, "1"},         {0x40, "40"},     {2, "2"},       {3, "3"},
                {0x80, "80"},   {0x81, "81"},     {0x100, "100"},   {0x101, "101"}, {0x200, "200"},
                {0x201, "201"}, {0x800, "800"},   {0x801, "801"},   {0x442, "442"}, {0x601, "601"},
                {0x420, "420"}, {0x1001, "1001"}, {0x2001, "2001"}, {0x20, "20"},   {0x481, "481"}};
  for (int i = 0; const auto& place : places) {
    const int x = 90 + i % 5 * 155, y = 60 + i / 5 * 100;
    c.SetLogicalColor(kSlotLine, kColourCourse);
    c.DrawHLine(x - 70, y, x + 70);
    c.DrawVLine(x, y - 40, y + 40);
    c.SetLogicalColor(kSlotLine, kColourText);
    c.SelectFont(12);
    c.DrawText(x, y, "Heading\n0x" + std::string(place.name), place.flags);
    ++i;
  }
  const struct {
    int box, flags;
  } rows[] = {{kBoxFilled, 0x800},
              {kBoxSelected, 0x804},
              {kBoxSelectedBehind, 0x814},
              {kBoxFilled, 0x820},
              {kBoxSelected, 0x824}};
  c.SelectFont(12);
  for (int y = 460; const auto& row : rows) {
    c.DrawBox(20, y, 240, y + 24, row.box);
    c.DrawText(32, y + 3, "Display Settings", row.flags);
    y += 25;
  }
  c.DrawTextHighlight({300, 480}, 2, 3, "Harbour", 0, 1, 1);
}

void Icons(tCanvas& c, int set, int from) {
  ClearPage(c, from % 2 ? kColourInk : kColourPage);
  c.SelectIconSet(set);
  int x = 4, y = 4, rowHeight = 0;
  const auto draw = [&](int icon) {
    const tSize size = tGraphics::GetIconSize(set, icon);
    if (size.IsEmpty()) return;
    if (x + std::max(size.width, 34) > kScreen.width) {
      x = 4;
      y += rowHeight + 18;
      rowHeight = 0;
    }
    c.DrawIcon(x, y, icon);
    c.SetColor(kSlotText, kDarkGray);
    Label(c, x, y + size.height + 1, std::to_string(icon));
    x += std::max(size.width, 34) + 4;
    rowHeight = std::max(rowHeight, size.height);
  };
  for (int icon = 0; icon < tGraphics::IconCount(set); ++icon) {
    if (icon < 1900) draw(icon);
  }
  for (int icon = 10000; icon < 10100; ++icon) draw(icon);
}

void LogicalColours(tCanvas& c) {
  ClearPage(c);
  int i = 0;
  for (const auto& look : Looks()) {
    const int x = 10 + i % 8 * 98, y = 8 + i / 8 * 54;
    c.SetLogicalColor(kSlotFill, look.logicalColour);
    c.DrawBox(x, y, x + 88, y + 34, kBoxFilled);
    Label(c, x, y + 36, std::to_string(look.logicalColour));
    ++i;
  }
  for (int entry = 0; entry < 32; ++entry) {
    const int x = 10 + entry % 16 * 49, y = 500 + entry / 16 * 48;
    c.SetColor(kSlotFill, entry);
    c.DrawBox(x, y, x + 44, y + 30);
    Label(c, x, y + 32, "p" + std::to_string(entry));
  }
}

/** A dial in each of its colour schemes. */
void Dials(tCanvas& c) {
  ClearPage(c);
  const struct {
    const char* name;
    int bezelEdge, bezel, face, needle, needleEdge, tick, majorTick, text;
  } schemes[] = {{"Black", 2, 4, 2, 43, 2, 45, 4, 45},
                 {"Blue", 2, 10, 31, 43, 2, 3, 31, 3},
                 {"Red", 2, 44, 1, 43, 2, 2, 4, 43},
                 {"Green", 2, 45, 1, 43, 2, 2, 4, 2},
                 {"White", 2, 10, 1, 43, 2, 2, 3, 2}};
  for (int i = 0; const auto& s : schemes) {
    const int x = 135 + i % 3 * 265, y = 145 + i / 3 * 290, radius = 120, face = 106;
    ++i;
    c.SetLogicalColor(kSlotFill, s.bezel);
    c.SetLogicalColor(kSlotLine, s.bezelEdge);
    c.DrawCircle(x, y, radius, kDiscOutlined2);
    c.SetLogicalColor(kSlotFill, s.face);
    c.DrawCircle(x, y, face, kDiscOutlined2);
    const auto at = [&](int r, int degrees) {
      const double a = degrees * 3.14159265 / 180;
      return tScreenPoint(x + static_cast<int>(std::lround(r * std::sin(a))),
                          y - static_cast<int>(std::lround(r * std::cos(a))));
    };
    c.SetLogicalColor(kSlotFill, kColourTemperature2);
    c.FillRingSector(x, y, 96, 104, 230, 350);
    c.SetLogicalColor(kSlotFill, kColourHintGround);
    c.FillRingSector(x, y, 96, 104, 350, 50);
    c.SetLogicalColor(kSlotFill, kColourCourse);
    c.FillRingSector(x, y, 96, 104, 50, 130);
    c.SelectFont(12);
    c.SetLogicalColor(kSlotText, s.text);
    for (int value = 0; value <= 100; value += 4) {
      const int degrees = 230 + value * 260 / 100;
      c.SetLogicalColor(kSlotLine, s.tick);
      if (value % 20) {
        c.DrawLine(at(94, degrees), at(104, degrees), kLine1);
        continue;
      }
      c.SetLogicalColor(kSlotLine, s.majorTick);
      c.DrawLine(at(88, degrees), at(104, degrees), kLine4);
      c.SetLogicalColor(kSlotLine, s.tick);
      c.DrawLine(at(88, degrees), at(104, degrees), kLine2);
      c.DrawText(at(74, degrees), std::to_string(value), kTextOnPoint);
    }
    c.DrawText(x, y + 52, s.name, kTextOnPoint);
    const int needle = 300;
    const std::array<tScreenPoint, 3> points = {at(7, needle - 90), at(7, needle + 90),
                                                at(84, needle)};
    c.SetLogicalColor(kSlotFill, s.needle);
    c.SetLogicalColor(kSlotLine, s.needleEdge);
    c.FillTriangle(points, kTriangleOutlined);
    c.SetLogicalColor(kSlotLine, kColourPaper);
    c.SetLogicalColor(kSlotFill, kColourInk);
    c.DrawCircle(x, y, 9, kDiscOutlined);
  }
  // Tide chart.
  c.SetLogicalColor(kSlotLine, kColourPaper);
  c.SetLogicalColor(kSlotFill, kColourPaper);
  c.DrawBox(560, 320, 780, 560, kBoxCallout);
  for (int i = 0; i < 24; ++i) {
    const int height = static_cast<int>(90 + 70 * std::sin(i * 0.5));
    c.SetLogicalColor(kSlotFill, std::cos(i * 0.5) > 0 ? kColourRising : kColourFalling);
    c.DrawBox(570 + i * 8, 540 - height, 576 + i * 8, 540);
  }
  c.SetRestingColours();
  c.DrawLine(565, 540, 775, 540);
  c.DrawText(570, 330, "12.5 ft");
  c.SetLogicalColor(kSlotText, kColourSubdued);
  c.DrawText(690, 330, "No Data");
}

/** A page as the user meets it: map, data boxes, menu, dialog, message. */
void Scene(tCanvas& c) {
  ClearPage(c);
  c.SetColor(kSlotFill, kMapWater);
  c.DrawBox(0, 0, 799, 573);
  c.SetColor(kSlotFill, kMapLand);
  c.BeginPolygon();
  c.BeginContour();
  for (const auto& p : {tScreenPoint{430, 0},
                        {470, 90},
                        {440, 170},
                        {520, 230},
                        {560, 330},
                        {640, 380},
                        {700, 470},
                        {799, 520},
                        {799, 0}}) {
    c.AddPolygonPoint(p.x, p.y);
  }
  c.FillPolygon();
  c.SetLogicalColor(kSlotLine, kColourGrid);
  for (int i = 1; i < 4; ++i) c.DrawLine(0, i * 150, 799, i * 150);
  c.SetLogicalColor(kSlotLine, kColourRouteLeg);
  c.DrawLine(210, 440, 330, 260, kLine3);
  c.SetLogicalColor(kSlotLine, kColourCourse);
  c.DrawLine(330, 260, 390, 60, kLine3);
  c.SetLogicalColor(kSlotLine, kColourRangeRing);
  c.DrawCircle(210, 440, 100);
  c.DrawIcon(330, 260, 10000, true);
  c.DrawIcon(390, 60, 10006, true);
  c.SetLogicalColor(kSlotText, kColourMapText);
  c.SetLogicalColor(kSlotTextOutline, kColourMapTextOutline);
  c.SelectFont(11);
  c.DrawText(330, 274, "Fairway", kTextCentred | kTextOutlined);
  c.DrawText(600, 200, "Port Ellen", kTextOnPoint | kTextOutlined);
  c.SetRestingColours();
  const std::array<tScreenPoint, 3> right = {{{0, -13}, {10, 8}, {0, 4}}};
  const std::array<tScreenPoint, 3> left = {{{0, 4}, {-10, 8}, {0, -13}}};
  c.SetColor(kSlotFill, kBlack);
  for (const int style : {kTriangleRimmed, kTriangleOutlined}) {
    c.FillTriangle(right, style, 33, {210, 440});
    c.FillTriangle(left, style, 33, {210, 440});
  }
  c.SetRestingColours();

  // Status bar.
  c.DrawBox(0, 574, 799, 599, kBoxRaisedThin);
  c.SelectFont(29);
  c.DrawText(8, 587, "N 55° 37.812'  W 006° 11.405'", kTextCapMiddle);
  c.DrawText(792, 587, "2.0 nm", kTextCapMiddle | kTextRight);

  // Data boxes.
  const struct {
    const char *caption, *value, *unit;
  } boxes[] = {{"Speed", "6.4", "kn"}, {"Depth", "12.8", "m"}, {"Bearing", "033", "°M"}};
  for (int y = 10; const auto& box : boxes) {
    c.DrawBox(10, y, 150, y + 66, kBoxCallout, 10);
    c.SelectFont(11);
    c.DrawText(16, y + 3, box.caption);
    c.DrawText(144, y + 3, box.unit, kTextRight);
    c.SelectFont(24);
    c.DrawText(80, y + 42, box.value, kTextOnPoint);
    y += 74;
  }

  // Dialog with controls.
  c.DrawBox(420, 230, 760, 500, kBoxPanel);
  c.DrawBox(425, 235, 755, 257, kBoxTitle);
  c.SelectFont(12);
  c.DrawText(590, 246, "Screen", kTextOnPoint | kTextSelected);
  c.DrawText(440, 268, "Contrast");
  c.DrawBox(440, 290, 600, 314, kBoxSunken);
  c.DrawText(448, 302, "12.5", kTextCapMiddle);
  c.DrawText(440, 322, "Display Mode");
  c.DrawBox(440, 344, 600, 368, kBoxSunkenSelected);
  c.DrawText(448, 356, "High Contrast", kTextCapMiddle);
  c.DrawBox(620, 290, 740, 318, kBoxButton);
  c.DrawText(680, 304, "Use Map", kTextOnPoint);
  c.DrawBox(620, 328, 740, 356, kBoxButtonDown);
  c.DrawText(680, 342, "Save", kTextOnPoint);
  c.DrawText(440, 386, "Not available now", kTextGreyed);
  c.DrawBox(440, 410, 740, 484, kBoxGroup);
  c.SetLogicalColor(kSlotFill, kColourStatusOn);
  c.DrawBox(450, 420, 530, 448, kBoxRaised);
  c.SetRestingColours();
  c.DrawText(490, 434, "3D Fix", kTextOnPoint);

  // Menu.
  const char* rows[] = {"Go To Cursor", "New Waypoint", "Map Setup", "Find..."};
  c.DrawBox(180, 40, 370, 40 + 4 * 25 + 8, kBoxRaised);
  for (int i = 0; i < 4; ++i) {
    const int y = 44 + i * 25;
    if (i == 1) c.DrawBox(184, y, 366, y + 24, kBoxSelected);
    c.DrawText(192, y + 3, rows[i],
               kTextRowTop | (i == 1   ? kTextSelected
                              : i == 3 ? kTextGreyed
                                       : 0));
  }
  DrawTextCallout(tRef<tCanvas>(&c), "Marks the place under the cursor\nand asks for its name.",
                  {180, 69, 370, 93});
  c.SetClipRect(0, 0, 799, 599);
}

}  // namespace

int main(int argc, char** argv) {
  const std::filesystem::path folder = argc > 1 ? argv[1] : "specimen";
  std::filesystem::create_directories(folder);
  const tSharedHandle surface = tGraphics::CreateSurface(kScreen);
  static tCanvas canvas;
  canvas.Attach(surface);

  const auto save = [&](const std::string& name, auto draw) {
    draw(canvas);
    const tPixmap& picture = tDrawState::Of(surface)->pixmap;
    const std::string path = folder / (name + ".png");
    if (!WritePng(path, picture.pixels, picture.width, picture.height, picture.stride)) {
      std::cerr << "cannot write " << path << "\n";
      std::exit(1);
    }
  };
  const char* modes[] = {"day", "contrast", "night"};
  for (int mode = 0; mode < 3; ++mode) {
    tDisplay::SetMode(static_cast<tDisplayMode>(mode));
    const std::string name = std::string("-") + modes[mode];
    save("scene" + name, Scene);
    save("boxes" + name, BoxStyles);
    save("figures" + name, LinesAndFigures);
    save("colours" + name, LogicalColours);
    save("texts" + name, TextFlags);
    save("dials" + name, Dials);
  }
  tDisplay::SetMode(kDayMode);
  save("fonts-1", [](tCanvas& c) { Fonts(c, 1, 24); });
  save("fonts-2", [](tCanvas& c) { Fonts(c, 25, 41); });
  for (int set = 0; set < 8; ++set) {
    if (tGraphics::IconCount(set) == 0) continue;
    save("icons-" + std::to_string(set), [&](tCanvas& c) { Icons(c, set, 0); });
    save("icons-" + std::to_string(set) + "-dark", [&](tCanvas& c) { Icons(c, set, 1); });
  }
}
