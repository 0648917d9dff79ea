#include "graphics/graphics.h"

#include <gtest/gtest.h>

#include <cmath>

#include "core/settings_store.h"
#include "core/text/string.h"
#include "graphics/display.h"

namespace {

double Brightness(tPixel pixel) {
  const tRgb c = UnpackRgb(pixel);
  const auto linear = [](int channel) { return std::pow(channel / 255.0, 2.2); };
  return 0.2126 * linear(c.red) + 0.7152 * linear(c.green) + 0.0722 * linear(c.blue);
}

/** 1 for equal colours, 21 for black on white. */
double ContrastOf(int a, int b) {
  const double one = Brightness(tDisplay::LogicalPixel(a)) + 0.05;
  const double other = Brightness(tDisplay::LogicalPixel(b)) + 0.05;
  return std::max(one, other) / std::min(one, other);
}

TEST(ColourSchemes, TextsCanBeReadInEachMode) {
  const std::pair<int, int> pairs[] = {{kColourText, kColourPage},
                                       {kColourText, kColourWindow},
                                       {kColourText, kColourTextOutline},
                                       {kColourSelectedText, kColourSelectedGround},
                                       {kColourHintText, kColourHintGround},
                                       {kColourRestingText, kColourRestingGround},
                                       {kColourText, kColourStatusOn},
                                       {kColourText, kColourStatusOff},
                                       {kColourMapText, kColourMapCoverage},
                                       {kColourMapText, kColourMapTextOutline},
                                       {kColourHighwayScaleText, kColourHighwayScaleGround}};
  // Big letters and ticks: of the dials on their coloured faces, and on charts.
  const std::pair<int, int> bigPairs[] = {
      {kColourInk, kColourPaper},     {kColourGrid, kColourInk},
      {kColourCourse, kColourPaper},  {kColourText, kColourPaper},
      {kColourSubdued, kColourPaper}, {kColourSeparator, kColourWaterTemperature}};
  const double needed[] = {4.5, 7, 3.5};
  const double neededBig[] = {3, 2.5, 2};
  for (const auto mode : {kDayMode, kHighContrastMode, kNightMode}) {
    tDisplay::SetMode(mode);
    for (const auto& [text, ground] : pairs) {
      EXPECT_GE(ContrastOf(text, ground), needed[mode]) << mode << ": " << text << " on " << ground;
    }
    for (const auto& [text, ground] : bigPairs) {
      EXPECT_GE(ContrastOf(text, ground), neededBig[mode])
          << mode << ": " << text << " on " << ground;
    }
  }
  // Nothing that covers much of the screen is bright at night.
  for (const int ground : {kColourPage, kColourWindow, kColourNoMap, kColourMapCoverage}) {
    EXPECT_LT(Brightness(tDisplay::LogicalPixel(ground)), 0.03) << ground;
  }
  tDisplay::SetMode(kDayMode);
}

TEST(Palette, MapPicturesTakeEntriesWithoutChangingTheLookOfPages) {
  const tPixel page = tDisplay::LogicalPixel(kColourWindow);
  for (int entry = 22; entry < kRadarColours; ++entry) {
    const tRgb kept = tDisplay::PaletteRgb(entry);
    tDisplay::SetPaletteEntry(entry, {255, 0, 0});
    EXPECT_EQ(tDisplay::LogicalPixel(kColourWindow), page);
    tDisplay::SetPaletteEntry(entry, kept);
  }
}

TEST(Palette, NoColourTurnsIntoAMark) {
  for (int blue = 0; blue < 256; ++blue) {
    for (const int green : {55, 56, 63, 64}) {
      EXPECT_FALSE(IsMark(MakeRgb555(0, green, blue)));
    }
  }
  EXPECT_EQ(tDisplay::PalettePixel(kNoColour), kTransparentPixel);
  EXPECT_EQ(tDisplay::LogicalPixel(kColourNone), kTransparentPixel);
}

TEST(Texts, WrappedTextsFitTheirSize) {
  const tString text = "You must first acquire your position before you set your local time.";
  for (const int width : {60, 100, 357, 394}) {
    tString wrapped;
    tSize size;
    ASSERT_TRUE(tGraphics::WrapText(12, text, width, wrapped, size));
    EXPECT_LE(size.width, width);
    EXPECT_EQ(size, tGraphics::GetTextExtent(12, wrapped));
    wrapped.ReplaceUnit('\n', ' ');
    EXPECT_EQ(wrapped, text);
  }
  tString wrapped = "old";
  tSize size;
  EXPECT_FALSE(tGraphics::WrapText(12, text, 3, wrapped, size));
  EXPECT_TRUE(wrapped.IsEmpty());
}

TEST(Texts, FontsStepDownUntilATextFits) {
  const tString depth = "00.0";
  for (const int width : {300, 120, 60, 30}) {
    const int font = tGraphics::FitText(26, depth, width);
    EXPECT_LE(tGraphics::GetTextExtent(font, depth).width, width);
  }
  tString fitted;
  tSize size;
  const int font = tGraphics::FitText(12, "Select Starting Waypoint", {170, 14}, fitted, size);
  EXPECT_LT(font, 12);
  EXPECT_LE(size.height, 14);
  // In a room for nothing there is still a font that can be used.
  EXPECT_GE(tGraphics::FitTextFont("20", 18, {2, 2}), 1);
}

TEST(Icons, OwnIconsJoinASetAndKeepTheirColours) {
  constexpr int kSet = 50;
  const tBitmap bitmap({2, 1});
  bitmap.Row(0)[0] = kNoColour;
  bitmap.Row(0)[1] = 200;
  tDisplay::SetPaletteEntry(200, {0, 255, 0});
  ASSERT_TRUE(tGraphics::SetIcon(kSet, 3, bitmap, {1, 0}));
  ASSERT_TRUE(tGraphics::SetIconAlias(kSet, 5, 3));
  tDisplay::SetPaletteEntry(200, {255, 0, 0});
  ASSERT_TRUE(tGraphics::ReserveIconSet(kSet, 5000));
  const tPixmap icon = tGraphics::IconPixmap(kSet, 10005);
  ASSERT_EQ(icon.Size(), (tSize{2, 1}));
  EXPECT_EQ(icon.Row(0)[0], kTransparentPixel);
  EXPECT_EQ(icon.Row(0)[1], PackRgb({0, 255, 0}));
  EXPECT_TRUE(tGraphics::GetIconSize(kSet, 4).IsEmpty());
  tGraphics::ClearIconSet(kSet);
  EXPECT_FALSE(tGraphics::IconPixmap(kSet, 3));
}

TEST(ScreenOptions, AreKeptInRecord1) {
  SetSettingsStore(nullptr);
  tScreenOptions options;
  options.contrast = 7;
  options.transparency = 99;  // more than all
  options.displayMode = kNightMode;
  tGraphics::SetScreenOptions(options);
  EXPECT_TRUE(tDisplay::IsNight());
  tMemoryStream record;
  ASSERT_EQ(SettingsStore().ReadSetting(1, 0, record), 0);
  EXPECT_EQ(tGraphics::GetScreenOptions().transparency, 64);
  EXPECT_EQ(tGraphics::GetScreenOptions().contrast, 7);
  EXPECT_FALSE(tGraphics::GetUserColourScheme());
  tGraphics::SetScreenOptions({});
  EXPECT_FALSE(tDisplay::IsNight());
}

TEST(ScreenOptions, AUsersColoursComeFromRecord2) {
  SetSettingsStore(nullptr);
  tMemoryStream record;
  for (int i = 0; i < kLogicalColours; ++i) record.Write(static_cast<std::uint8_t>(i % 16));
  SettingsStore().WriteSetting(2, 0, record);
  tGraphics::SetScreenOptions({.displayMode = kUserMode});
  tGraphics::ReloadSettings();
  EXPECT_EQ(tDisplay::LogicalPixel(kColourText), tDisplay::PalettePixel(kLightGray));
  tGraphics::SetScreenOptions({});
  SetSettingsStore(nullptr);
}

}  // namespace
