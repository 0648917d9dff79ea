#include <algorithm>

#include "kernel/start.h"

namespace {
tTestMode mode = tTestMode::None;
}  // namespace

tTestMode TestMode() { return mode; }

void ChooseTestMode(const std::vector<std::string>& arguments) {
  constexpr struct {
    const char* word;
    tTestMode mode;
  } kWords[] = {{"TEST", tTestMode::Test},
                {"LCDTEST", tTestMode::LcdTest},
                {"TUNINGTEST", tTestMode::TuningTest}};
  mode = tTestMode::None;
  for (const auto& row : kWords) {
    if (std::ranges::count(arguments, row.word) > 0) mode = row.mode;
  }
}
