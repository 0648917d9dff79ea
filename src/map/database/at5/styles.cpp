#include "map/database/at5/styles.h"

namespace {

tScreenPoint ReadOffset(tAT5Reader& in) {
  const int x = in.Int16();
  return {x, in.Int16()};
}

}  // namespace

void tAT5LineStyleAttributes::Read(tAT5Reader& in, std::uint32_t flags) {
  isPatterned = flags & 0x20;
  hasLocalScale = flags & 0x200;
  if (flags & 0x1) scaling = in.Byte();
  if (flags & 0x2) width = in.UInt16();
  if (flags & 0x4) minimumWidth = in.UInt16();
  if (flags & 0x8) inset = in.UInt16();
  if (flags & 0x10) colour = in.Byte();
  if (isPatterned) pattern = in.UInt32();
  if (flags & 0x40) patternLength = in.Byte();
  if (flags & 0x80) type = in.Byte();
  if (flags & 0x100) gapColour = in.Byte();
  if (hasLocalScale) localScale = in.Int32();
}

void tAT5FillStyle::Read(tAT5Reader& in, std::uint32_t flags) {
  hasOutline = flags & 0x2;
  if (flags & 0x1) colour = in.Byte();
  if (hasOutline) ReadObject(in, outline);
  if (flags & 0x4) pattern = SymbolReference(in.Packed());
  if (flags & 0x8) in.Int32();
}

void tAT5PointStyleAttributes::Read(tAT5Reader& in, std::uint32_t flags) {
  given = flags;
  if (flags & 0x1) minimumPriority = in.Byte();
  if (flags & 0x2) textSize = in.UInt16();
  if (flags & 0x4) in.Byte();
  if (flags & 0x8) placement = in.Byte();
  if (flags & 0x10) textColour = in.Byte();
  if (flags & 0x20) outlineColour = in.Byte();
  if (flags & kSymbolOffset) symbolOffset = ReadOffset(in);
  if (flags & kLabelOffset) labelOffset = ReadOffset(in);
  if (flags & 0x100) symbol = SymbolReference(in.UInt16());
  if (flags & 0x200) in.Byte();
  if (flags & kScaledSymbolOffset) scaledSymbolOffset = in.Point();
  if (flags & kScaledLabelOffset) scaledLabelOffset = in.Point();
  if (flags & 0x1000) foldsLast = in.Byte() & 1;
  if (flags & kBox) boxColour = in.Byte();
  if (flags & 0x4000) boxTextColour = in.Byte();
}
