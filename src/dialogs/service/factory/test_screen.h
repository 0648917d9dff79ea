#pragma once

#include "ui/toolkit/window.h"

/** One test of the factory's cycle. It has the whole screen, and EXIT goes on to the next. */
class tTestScreen : public tWindow {
 public:
  explicit tTestScreen(const tWindowOrder& order);

  void OnExit(bool pressed) override;

 protected:
  /** Not opened by itself. */
  bool IsInCycle() const { return static_cast<bool>(Parent()); }
  /** For a screen whose controls only show something. */
  void CreateReadouts(std::span<const tControlTemplate> templates);
  void SetField(int id, const tString& text);
  void SetVerdict(int id, bool hasPassed);
};

/** The bench feeds the unit with 13.5 V. */
constexpr bool IsBenchVoltage(int centivolts) { return centivolts > 1285 && centivolts < 1415; }
