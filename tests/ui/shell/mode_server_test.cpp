#include "ui/shell/modes/mode_server.h"

#include <gtest/gtest.h>

#include "graphics/graphics.h"

namespace {

tPageEntry Named(const char* name, int order, bool hidden = false) {
  return {.name = name, .order = order, .hidden = hidden, .disabled = hidden};
}

std::string Names(const tModeServer& server) {
  std::string names;
  for (const tModeEntry& mode : server.Modes()) names += mode.entry.name.ToUtf8();
  return names;
}

TEST(ModeServer, SortsByOrderNewestFirst) {
  tModeServer server;
  server.AddMode(1, Named("c", 3));
  server.AddMode(2, Named("a", 1));
  server.AddMode(3, Named("b", 2));
  server.AddMode(4, Named("B", 2));
  EXPECT_EQ(Names(server), "aBbc");
  server.AddMode(1, Named("C", 0));
  EXPECT_EQ(Names(server), "aBbC") << "known ones keep their place";
}

TEST(ModeServer, MeasuresTabsAndLists) {
  tModeServer server;
  server.AddMode(1, Named("Map", 1));
  server.AddMode(2, Named("Hidden", 2, true));
  const int tab = tGraphics::GetTextExtent(12, "Map").width + 22;
  EXPECT_EQ(server.SelectorWidth(), tab);

  server.AddGroup(1, 0, Named("A page with a name longer than its tab", 0));
  EXPECT_EQ(server.SelectorWidth(), tab) << "a single group has no list";
  server.AddGroup(1, 1, Named("Two", 1));
  server.AddGroup(1, 2, Named("Hidden", 2, true));
  EXPECT_EQ(server.Modes()[0].ListHeight(), 50);
  EXPECT_EQ(server.SelectorWidth(), server.Modes()[0].ListWidth());
  server.AddGroup(1, 3, Named(std::string(200, 'W').c_str(), 3));
  EXPECT_EQ(server.SelectorWidth(), 800);
}

}  // namespace
