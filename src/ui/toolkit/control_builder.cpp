#include "ui/toolkit/control_builder.h"

#include <new>

#include "core/text/translate.h"
#include "ui/toolkit/check_box.h"
#include "ui/toolkit/choice_spinner.h"
#include "ui/toolkit/code_entry.h"
#include "ui/toolkit/column_list.h"
#include "ui/toolkit/coordinate_entry.h"
#include "ui/toolkit/drop_down_list.h"
#include "ui/toolkit/formatted_entry.h"
#include "ui/toolkit/group_box.h"
#include "ui/toolkit/item_list.h"
#include "ui/toolkit/label.h"
#include "ui/toolkit/level_bar.h"
#include "ui/toolkit/list_box.h"
#include "ui/toolkit/name_entry.h"
#include "ui/toolkit/number_entry.h"
#include "ui/toolkit/number_spinner.h"
#include "ui/toolkit/percent_bar.h"
#include "ui/toolkit/push_button.h"
#include "ui/toolkit/radio_button.h"
#include "ui/toolkit/slider.h"
#include "ui/toolkit/text_view.h"

namespace {

using tMaker = tRef<tControl> (*)(const tRect& place, int parameter);

template <class T>
tRef<tControl> Make(const tRect& place, int) {
  return MakeRef<T>(place);
}
/** For kinds to whose constructor the parameter means something. */
template <class T, class Parameter = int>
tRef<tControl> MakeWith(const tRect& place, int parameter) {
  return MakeRef<T>(place, static_cast<Parameter>(parameter));
}

tMaker MakerOf(tControlKind kind) {
  switch (kind) {
    // clang-format off
    case tControlKind::GroupBox:        return Make<tGroupBox>;
    case tControlKind::Label:           return MakeWith<tLabel, tAlign>;
    case tControlKind::PercentBar:      return Make<tPercentBar>;
    case tControlKind::PushButton:      return Make<tPushButton>;
    case tControlKind::CheckBox:        return Make<tCheckBox>;
    case tControlKind::RadioButton:     return MakeWith<tRadioButton>;
    case tControlKind::DropDownList:    return Make<tDropDownList>;
    case tControlKind::ListBox:         return Make<tListBox>;
    case tControlKind::ColumnList:      return Make<tColumnList>;
    case tControlKind::Slider:          return Make<tSlider>;
    case tControlKind::ChoiceSpinner:   return Make<tChoiceSpinner>;
    case tControlKind::TextView:        return Make<tTextView>;
    case tControlKind::LevelBar:        return Make<tLevelBar>;
    case tControlKind::NumberSpinner:   return Make<tNumberSpinner>;
    case tControlKind::CodeEntry:       return Make<tCodeEntry>;
    case tControlKind::NumberEntry:     return Make<tNumberEntry>;
    case tControlKind::CoordinateEntry: return MakeWith<tCoordinateEntry>;
    case tControlKind::FormattedEntry:  return MakeWith<tFormattedEntry>;
    case tControlKind::NameEntry:       return Make<tNameEntry>;
    case tControlKind::ItemList:        return Make<tItemList>;
    // clang-format on
    case tControlKind::Title:
    case tControlKind::DialGauge:
      return nullptr;
  }
  return nullptr;
}

bool ShowsLabel(const tControlTemplate& row) {
  switch (row.kind) {
    case tControlKind::ListBox:
    case tControlKind::ColumnList:
    case tControlKind::TextView:
    case tControlKind::NumberEntry:
      return row.parameter != 1;
    case tControlKind::ItemList:
    case tControlKind::LevelBar:
      return false;
    default:
      return true;
  }
}

}  // namespace

tRef<tControl> MakeControl(const tControlTemplate& row, tScreenPoint corner) {
  const tMaker make = MakerOf(row.kind);
  if (!make) return nullptr;
  const tRect place = tRect::At({corner.x + row.place.x, corner.y + row.place.y},
                                {row.place.width, row.place.height});
  tRef<tControl> control = make(place, row.parameter);
  if (!control) throw std::bad_alloc();
  control->SetFont(row.font);
  if (ShowsLabel(row)) control->SetLabel(Tr(row.label));
  return control;
}
