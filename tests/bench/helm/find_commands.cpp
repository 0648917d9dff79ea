// Long ways through the dialogs.

#include "bench/helm/helm.h"

namespace {

/** "DOWN*3" is three times DOWN. Each key is given the time for a search to answer. */
void Press(const tWords& words) {
  for (const std::string& word : words) {
    const std::size_t star = word.find('*');
    for (int n = star == std::string::npos ? 1 : Number(word.substr(star + 1)); n > 0; --n) {
      RunCommand({"key", word.substr(0, star)});
      RunCommand({"wait", "250"});
    }
  }
}

const tCommands kCommands{
    {"press", "NAME[*TIMES]...", "one key after the other, at a user's pace", Press},
};

}  // namespace
