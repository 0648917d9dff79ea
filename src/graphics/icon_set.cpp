#include "graphics/icon_set.h"

#include <array>

#include "graphics/assets/icon_picture.h"

namespace {

// The user's symbols are called by their aliases only; here they keep out of the way of icons that
// are registered later.
constexpr int kFirstSymbolIcon = 2000;

struct tIconSets {
  std::array<tIconSet, tIconSet::kSets> sets;

  tIconSets() {
    for (const auto& built : tIconPicture::All()) {
      tIconSet& set = sets[built.set];
      std::size_t number = built.number;
      if (built.number >= tIconSet::kFirstAlias) {
        const std::size_t alias = built.number - tIconSet::kFirstAlias;
        number = kFirstSymbolIcon + alias;
        if (alias >= set.aliases.size()) set.aliases.resize(alias + 1, -1);
        set.aliases[alias] = static_cast<int>(number);
      }
      if (number >= set.icons.size()) set.icons.resize(number + 1);
      const tPixmap pixels(built.Pixels().data(), {built.width, built.height});
      set.icons[number] =
          std::make_unique<tIcon>(tShownPicture(pixels), tScreenPoint{built.hotX, built.hotY});
    }
  }
};

}  // namespace

tIcon* tIconSet::Find(int number) {
  if (number >= kFirstAlias) {
    const std::size_t alias = static_cast<std::size_t>(number) - kFirstAlias;
    number = alias < aliases.size() ? aliases[alias] : -1;
  }
  if (number < 0 || static_cast<std::size_t>(number) >= icons.size()) return nullptr;
  return icons[number].get();
}

tIconSet* tIconSet::Of(int set) {
  static tIconSets all;
  return set >= 0 && set < kSets ? &all.sets[set] : nullptr;
}
