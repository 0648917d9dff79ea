#include "pages/map/north_indicator.h"

#include <cmath>

#include "core/geo/integer_maths.h"
#include "core/text/translate.h"

void tNorthIndicator::Follow(int mapRotation) {
  constexpr int kPlay = 12;
  const int north = 360 - mapRotation;
  if (std::abs(std::remainder(north - Degrees(), 360)) > kPlay)
    direction = (north * 4 + 45) / 90 % 16;
}

void tNorthIndicator::Draw(tCanvas& canvas, tScreenPoint centre) const {
  constexpr int kFont = 13, kFirstArrow = 143, kRadius = 27;
  canvas.SetLogicalColor(kSlotText, kColourMapText);
  canvas.SetLogicalColor(kSlotTextOutline, kColourMapTextOutline);
  canvas.SelectFont(kFont);
  canvas.DrawText(centre, Tr("N##north"), kTextOutlined | kTextOnPoint);
  canvas.DrawIcon(centre.x + SinDeg16(Degrees()) * kRadius / 65536,
                  centre.y - CosDeg16(Degrees()) * kRadius / 65536, kFirstArrow + direction, true);
}
