#include "ui/shell/unit_steps.h"

#include <utility>
#include <vector>

namespace {

std::vector<std::pair<tUnitMoment, void (*)()>>& Steps() {
  static std::vector<std::pair<tUnitMoment, void (*)()>> steps;
  return steps;
}

}  // namespace

void AddUnitStep(tUnitMoment moment, void (*step)()) { Steps().emplace_back(moment, step); }

void RunUnitSteps(tUnitMoment moment) {
  for (const auto& [when, step] : Steps()) {
    if (when == moment) step();
  }
}
