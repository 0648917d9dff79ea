#include "core/geo/random.h"
#include "dialogs/service/factory/test_screens.h"
#include "ui/toolkit/system_event.h"
#include "ui/toolkit/window.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"

namespace {

constexpr int kPaintsPerColour = 11;
constexpr int kSymbols[] = {10025, 10031};

int RandomBelow(int limit) {
  return static_cast<int>(static_cast<std::uint32_t>(NextRandom()) % static_cast<unsigned>(limit));
}

/** Keeps the whole display busy. */
class tLcdPatternPage : public tWindow {
 public:
  explicit tLcdPatternPage(const tWindowOrder& order) : tWindow(order) { events = {kBlinkEvent}; }

  void Draw() override {
    if (++paints == kPaintsPerColour) {
      paints = 0;
      colour = (colour + 1) % kLogicalColours;
      symbols = RandomBelow(10);
    }
    Paint();
    tCanvas& canvas = Canvas();
    canvas.PushState();
    canvas.SetLogicalColor(kSlotFill, colour);
    canvas.DrawBox(Place());
    canvas.SetLogicalColor(kSlotFill, kColourPage);
    for (const int icon : kSymbols) {
      for (int i = 0; i < symbols; ++i) {
        const int x = RandomBelow(780);
        canvas.DrawIcon(x, RandomBelow(580), icon);
      }
    }
    canvas.PopState();
  }

 private:
  // The page goes on where it was when it is shown again.
  static inline int paints = 0;
  static inline int colour = 0;
  static inline int symbols = 0;
};

}  // namespace

void AddLcdPatternPage() { AddWindow<tLcdPatternPage>(kLcdPatternPage); }
