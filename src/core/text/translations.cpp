#include "core/text/translations.h"

#include <strings.h>

#include <algorithm>
#include <iterator>
#include <set>

#include "core/kernel_lock.h"
#include "core/text/text_line.h"
#include "core/text/utf8.h"

namespace {

struct tInOrder {
  bool operator()(const tTranslation& a, const tTranslation& b) const {
    const int order = a.key.CompareIgnoringSpaces(b.key);
    return order != 0 ? order > 0 : a.form < b.form;
  }
};

int FormOf(const std::string& keyword) {
  constexpr const char* kForms[] = {"NEUTRAL1", "MASCULINE1", "FEMININE1",
                                    "NEUTRAL2", "MASCULINE2", "FEMININE2",
                                    "NEUTRAL3", "MASCULINE3", "FEMININE3"};
  const auto found = std::ranges::find_if(
      kForms, [&](const char* form) { return strcasecmp(form, keyword.c_str()) == 0; });
  return found == std::end(kForms) ? 1 : static_cast<int>(found - kForms);
}

}  // namespace

const tTranslation* FindTranslation(const tTranslations& rows, const tString& key) {
  const auto row = std::ranges::partition_point(
      rows, [&](const tTranslation& r) { return r.key.CompareIgnoringSpaces(key) > 0; });
  return row != rows.end() && row->key.CompareIgnoringSpaces(key) == 0 ? &*row : nullptr;
}

tTranslations ReadTranslations(
    std::string_view csv, bool names,
    const std::function<void(const tTranslation&, const tTranslation&)>& onConflict) {
  std::multiset<tTranslation, tInOrder> rows;
  if (csv.starts_with(kByteOrderMark)) csv.remove_prefix(kByteOrderMark.size());
  while (!csv.empty()) {
    KernelSafePoint();
    std::string_view line = ReadTextLine(csv);
    tTranslation row;
    row.key = FieldText(ReadCsvField(line));
    if (!names) ReadCsvField(line);
    row.text = FieldText(ReadCsvField(line));
    row.form = FormOf(ReadCsvField(line));
    if (row.key.IsEmpty() || row.text.IsEmpty()) continue;

    auto place = rows.lower_bound(row);
    if (place != rows.end() && place->key == row.key) {
      if (place->text == row.text && place->form == row.form) continue;
      onConflict(*place, row);
      if (place->text != place->key) continue;
      place = rows.erase(place);
    }
    rows.insert(place, std::move(row));
  }
  return {rows.begin(), rows.end()};
}
