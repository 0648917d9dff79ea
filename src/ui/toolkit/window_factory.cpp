#include "ui/toolkit/window_factory.h"

#include <map>
#include <string>
#include <utility>

#include "core/assert_failed.h"
#include "ui/toolkit/blank_page.h"
#include "ui/toolkit/window_manager.h"

namespace {

using tTable = std::map<std::pair<int, int>, tWindowMaker>;

tTable& Table() {
  static tTable table;
  return table;
}

const tWindowMaker* Find(const tWindowKey& key) {
  for (const int id : {int{key.id}, kAnyWindowId}) {
    const auto row = Table().find({key.kind, id});
    if (row != Table().end()) return &row->second;
  }
  return nullptr;
}

}  // namespace

void AddWindow(const tWindowKey& key, tWindowMaker maker) {
  [[maybe_unused]] const bool isNew =
      Table().try_emplace({key.kind, key.id}, std::move(maker)).second;
  STOP_UNLESS(isNew, ("two windows under the key " + std::to_string(key.kind) + " " +
                      std::to_string(key.id))
                         .c_str());
}

bool HasWindow(const tWindowKey& key) { return Table().contains({key.kind, key.id}); }

tRef<tWindow> BuildWindow(const tWindowOrder& order) {
  const tWindowMaker* maker = Find(order.key);
  if (!maker) return MakeRef<tBlankPage>(order);
  return *maker ? (*maker)(order) : nullptr;
}

tWindowHandle MakeWindow(const tWindowOrder& order) {
  return tWindowManager::Register(BuildWindow(order));
}
