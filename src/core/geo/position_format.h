#pragma once

#include <array>
#include <optional>

#include "core/geo/lat_lon.h"
#include "core/geo/position_settings.h"
#include "core/text/string.h"

/** A position as the screens show it and the user types it; lines that a notation doesn't need stay
 * empty. */
struct tPositionText {
  std::array<tString, 3> lines;
  /** Only UTM needs to be told: its northings repeat on the other half of the earth. */
  bool northern = true;
};

/** The national grid of a notation, as an index of `NationalGrids()`. */
std::optional<int> PositionFormatToGridIndex(tPositionNotation notation);

/** The row of `Datums()` on which a notation reckons: a national grid has its own, all others take
 *  the user's. The British grid keeps his, too, when that is made for a part of the country. */
int32_t DatumOfNotation(tPositionNotation notation, int32_t users);

/** The entry of the list from which the user chooses a notation, in English. */
const char* PositionFormatName(tPositionNotation notation);

/**
 * Writes and reads positions as the user likes them:
 *
 *      tPositionFormat format(kPositionSettings.Load());
 *      const tPositionText text = format.FormatPosition(position);
 *
 * All positions are on WGS 84; the texts are on the datum of their notation.
 */
class tPositionFormat : public tPositionSettings {
 public:
  enum class tMapFixUnit { Inches, Centimetres };

  explicit tPositionFormat(const tPositionSettings& settings = {}) : tPositionSettings(settings) {}

  /** Goes with the unit in which the user reads distances. */
  tMapFixUnit mapFixUnit = UsersMapFixUnit();

  /**
   * Where the notation has no text for a position, the lines are `BlankText()`. `pad` fills up
   * degrees and offsets. The second form ignores the user's notation.
   */
  tPositionText FormatPosition(const tLatLon& position, tUnit pad = ' ') const {
    return FormatPosition(position, pad, format);
  }
  tPositionText FormatPosition(const tLatLon& position, tUnit pad,
                               tPositionNotation notation) const;

  /** Nothing instead of a blank text. */
  std::optional<tPositionText> TryFormatPosition(const tLatLon& position, tUnit pad,
                                                 tPositionNotation notation) const;

  /** A dash for each digit. */
  tPositionText BlankText() const { return BlankText(format); }
  tPositionText BlankText(tPositionNotation notation) const;

  /** The same for small displays. */
  std::array<tString, 2> FormatPositionTwoLines(const tLatLon& position) const;

  /**
   * Nothing when the text is no position or not complete. A text that still says `before`, the
   * position that the user may have changed, gives exactly that back; with Loran, where two places
   * often read the same, it also tells which is meant.
   */
  std::optional<tLatLon> ParsePosition(const tPositionText& text,
                                       const std::optional<tLatLon>& before = std::nullopt) const;

 private:
  static tMapFixUnit UsersMapFixUnit();
};
