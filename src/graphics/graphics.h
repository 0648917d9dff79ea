#pragma once

#include <optional>

#include "core/ref.h"
#include "graphics/colours.h"
#include "graphics/pixmap.h"
#include "graphics/rect.h"
#include "graphics/screen_options.h"

class tCanvas;
class tString;

struct tFontMetrics {
  int height = 0;   // of one line
  int descent = 0;  // of it below the baseline
  int size = 0;     // from one line to the next, without
  int extra = 0;    //   this extra leading
};

/** The graphics service: surfaces, measures of texts, icon sets, and the options of the screen. The
 *  palette is tDisplay's. */
class tGraphics {
 public:
  // ---- surfaces

  /** A new surface with resting colours. Its pixels start in palette index 0. The handle is empty
   *  when memory is short. */
  static tSharedHandle CreateSurface(tSize size);

  // ---- texts

  /** All zero for a font that does not exist. */
  static tFontMetrics GetFontMetrics(int font);
  /** Of all lines. An empty text is as high as one line. */
  static tSize GetTextExtent(int font, const tString& text);
  /** Breaks a text into lines no wider than `width`, at blanks where it can. Size is the exact box
   *  of the result. False, with an empty text, when not even one letter fits. */
  static bool WrapText(int font, const tString& text, int width, tString& wrapped, tSize& size);
  /** Wraps in smaller and smaller fonts, down from `font`, until the text is no larger than `room`.
   *  When none is small enough the text is cut. Gives the font. */
  static int FitText(int font, const tString& text, tSize room, tString& fitted, tSize& size);
  /** The largest font from `font` downwards in which one line of text is no wider than `width`. */
  static int FitText(int font, const tString& text, int width);
  /** The font nearest to a height that lets the text fit into the room; the smallest when none. */
  static int FitTextFont(const tString& text, int height, tSize room);

  // ---- icons. A set holds the same icons for every surface

  /** Makes room for so many icons and aliases, keeping those there. False when memory is short. */
  static bool ReserveIconSet(int set, int icons, int aliases = 0);
  /** Installs an icon, growing the set when needed. It follows the palette and the display mode. */
  static bool SetIcon(int set, int icon, const tBitmap& bitmap, tScreenPoint hotSpot);
  static bool SetIconAlias(int set, int alias, int icon);
  static void ClearIconSet(int set);
  static int IconCount(int set);
  /** 0 x 0 for an icon that is not there. */
  static tSize GetIconSize(int set, int icon);
  /** The icon as it is drawn now, 255 transparent; empty when it is not there. */
  static tPixmap IconPixmap(int set, int icon);

  // ---- the screen

  static tScreenOptions GetScreenOptions();
  /** Shows the options at once and writes record 1; SaveSetting makes them last. For any task. */
  static void SetScreenOptions(const tScreenOptions& options);
  /** Settings record 2; nothing when there is none, and then there is no display mode "User". */
  static std::optional<tColourScheme> GetUserColourScheme();
  /** Reads and shows both records: once the data store has come up, and after each change. */
  static void ReloadSettings();

  /** Off shows black while drawing goes on. Interrupts may call these too. */
  static bool GetDisplayPower();
  static void SetDisplayPower(bool on);
  static void ToggleDisplayPower();
};

/** The name of one of the sixteen colours that users choose from (kBlack to kWhite), in his
 *  language. */
tString ColourName(int paletteIndex);

/** The screen's own canvas; null until the service has started. */
const tRef<tCanvas>& SystemScreenCanvas();

/** The service's row of the task table. */
void StartGraphicsServer();
