// "Themes" and "Text" of "Gauge Setup".
#include "core/text/translate.h"
#include "graphics/graphics.h"
#include "instruments/screens/gauge_page.h"
#include "ui/toolkit/check_box.h"
#include "ui/toolkit/drop_down_list.h"

namespace {

using enum tControlKind;

void Fill(tDropDownList& list, std::initializer_list<const char*> choices) {
  for (const char* choice : choices) list.AddItem(Tr(choice));
}

class tGaugeThemeWindow : public tGaugePage {
 public:
  explicit tGaugeThemeWindow(const tWork& work) : tGaugePage(work, kGaugeThemesDialog) {}

  void BuildControls() override {
    CreateControls(kControls);
    for (const int colour : {kBlack, kBlue, kRed, kGreen, kWhite}) {
      List(kColours).AddItem(ColourName(colour));
    }
    Fill(List(kBarStyle), {"Fill Bar", "LED Bar", "Slider Bar"});
    Fill(List(kNeedleStyle), {"Triangular", "Straight", "Beveled", "Big Needle"});
    Fill(List(kFillDirection),
         {"Left to Right", "Bottom to Top", "Top to Bottom", "Right to Left"});
    Fill(List(kNeedleDirection), {"Clockwise", "Counter-Clockwise"});
    Fill(List(kSkin), {"Default"});
    List(kSkin).SetSelection(0);

    for (const int id : {kNeedleStyle, kNeedleDirection, kSkin, kBezel, kTransparent}) {
      Control(id).SetVisible(IsDial());
    }
    Control(kBarStyle).SetVisible(!IsDial());
    Control(kFillDirection).SetVisible(!IsDial() && !overlay.IsTrimTabs());
    for (const int id : {kNeedleDirection, kFillDirection}) {
      Control(id).SetEnabled(!dial.HasFixedScale());
    }
  }

  void OnDataChanged() override {
    List(kColours).SetSelection(static_cast<int>(dial.colorscheme));
    List(IsDial() ? kNeedleStyle : kBarStyle).SetSelection(dial.needletype);
    List(IsDial() ? kNeedleDirection : kFillDirection).SetSelection(dial.needledir);
    Control<tCheckBox>(kBezel).SetChecked(dial.showbezel);
    Control<tCheckBox>(kTransparent).SetChecked(dial.transparency > 0);
  }

 private:
  enum {
    kColours,
    kBarStyle,
    kNeedleStyle,
    kFillDirection,
    kNeedleDirection,
    kSkin,
    kBezel,
    kTransparent,
    kTitle
  };
  static constexpr tControlTemplate kControls[] = {
      {DropDownList, kColours, {12, 27, 221, 52}, "Color Scheme"},
      {DropDownList, kBarStyle, {12, 84, 221, 52}, "Slider Bar Style"},
      {DropDownList, kNeedleStyle, {12, 84, 221, 52}, "Needle Style"},
      {DropDownList, kFillDirection, {12, 141, 221, 52}, "Fill Direction"},
      {DropDownList, kNeedleDirection, {12, 141, 221, 52}, "Needle Direction"},
      {DropDownList, kSkin, {12, 198, 221, 52}, "Skin"},
      {CheckBox, kBezel, {12, 261, 209, 23}, "Show Bezel"},
      {CheckBox, kTransparent, {12, 288, 209, 23}, "Make Transparent"},
      {Title, kTitle, {}, "Themes"},
  };

  tDropDownList& List(int id) const { return Control<tDropDownList>(id); }

  bool Take(int id) override {
    if (id == kBezel || id == kTransparent) {
      const bool on = Control<tCheckBox>(id).IsChecked();
      if (id == kBezel) dial.showbezel = on;
      if (id == kTransparent) dial.transparency = on ? 100 : 0;
      return true;
    }
    const int choice = List(id).GetSelection();
    if (choice < 0) return false;
    if (id == kColours) dial.colorscheme = static_cast<tGaugeColours>(choice);
    if (id == kBarStyle || id == kNeedleStyle) dial.needletype = choice;
    if (id == kFillDirection) Turn(static_cast<tFillDirection>(choice));
    if (id == kFillDirection || id == kNeedleDirection) dial.needledir = choice;
    if (id == kSkin) dial.imagename.Clear();
    return true;
  }

  void Turn(tFillDirection to) {
    if (IsUpright(to) == IsUpright(static_cast<tFillDirection>(dial.needledir))) return;
    const tSize size = overlay.GaugeSize();  // also of a box that has not been measured yet
    overlay.width = size.height;
    overlay.height = size.width;
  }
};

class tGaugeTextWindow : public tGaugePage {
 public:
  explicit tGaugeTextWindow(const tWork& work) : tGaugePage(work, kGaugeTextDialog) {}

  void BuildControls() override {
    CreateControls(kControls);
    Fill(Placement(), {"Above Needle", "Below Needle", "Right of Needle", "Left of Needle"});
    Placement().SetEnabled(IsDial());
  }

  void OnDataChanged() override {
    Placement().SetSelection(static_cast<int>(dial.textplacement));
    Control<tCheckBox>(kUnits).SetChecked(dial.showunits);
  }

 private:
  enum { kPlacement, kUnits, kTitle };
  static constexpr tControlTemplate kControls[] = {
      {DropDownList, kPlacement, {9, 30, 224, 52}, "Text Placement"},
      {CheckBox, kUnits, {12, 99, 193, 25}, "Show Units"},
      {Title, kTitle, {}, "Text"},
  };

  tDropDownList& Placement() const { return Control<tDropDownList>(kPlacement); }

  bool Take(int) override {
    if (const int choice = Placement().GetSelection(); choice >= 0) {
      dial.textplacement = static_cast<tTextPlacement>(choice);
    }
    dial.showunits = Control<tCheckBox>(kUnits).IsChecked();
    return true;
  }
};

}  // namespace

tRef<tWindow> MakeThemesPage(const tGaugePage::tWork& work) {
  return MakeRef<tGaugeThemeWindow>(work);
}

tRef<tWindow> MakeTextPage(const tGaugePage::tWork& work) {
  return MakeRef<tGaugeTextWindow>(work);
}
