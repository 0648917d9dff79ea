#pragma once

#include "ui/toolkit/field.h"

/** A number that goes up and down in steps. ENT begins and accepts, EXIT brings back the old one.
 */
class tNumberSpinner : public tField {
 public:
  using tField::tField;
  tControlKind GetKind() const override { return tControlKind::NumberSpinner; }
  void Draw(tCanvas& canvas, tFocus focus = tFocus::None) override;
  tAnswer OnKey(tKey key, bool pressed) override;
  void BeginEdit() override;

  /** A minimum above the maximum is a range of bearings that runs through 360. */
  void SetRange(int min, int max, int step = 1);
  void SetValue(int to);
  int GetValue() const { return value; }
  /** On past the ends, round to the other one. */
  void SetWrapping(bool on) { wraps = on; }
  /** How many of the digits are shown behind the point: 200 with one is "20.0". */
  void SetDecimals(int n) { decimals = n; }

 private:
  bool Step(int by);
  int min = 0, max = 10, step = 1, value = 5, before = 5, decimals = 0;
  bool wraps = false;
};
