#include "kernel/start.h"

namespace {
tTestMode mode = tTestMode::None;
}  // namespace

tTestMode TestMode() { return mode; }

void ChooseTestMode(const std::string& commandLine) {
  constexpr struct {
    const char* word;
    tTestMode mode;
  } kWords[] = {{"TEST", tTestMode::Test},  // part of the other two, which count more
                {"LCDTEST", tTestMode::LcdTest},
                {"TUNINGTEST", tTestMode::TuningTest}};
  mode = tTestMode::None;
  for (const auto& row : kWords) {
    if (commandLine.find(row.word) != std::string::npos) mode = row.mode;
  }
}
