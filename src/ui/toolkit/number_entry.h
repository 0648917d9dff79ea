#pragma once

#include "ui/toolkit/text_entry.h"

/** A number, digit by digit. What is typed or set beyond the range becomes its nearest end. */
class tNumberEntry : public tTextEntry {
 public:
  explicit tNumberEntry(const tRect& place);
  tControlKind GetKind() const override { return tControlKind::NumberEntry; }

  /** The range is that of the whole part: 0 to 9 with one decimal ends at 9.9. */
  void SetFormat(int min, int max, int decimals = 0, bool isSigned = false);
  /** Digits from the left with room behind them, as house numbers are written. */
  void SetLeftAligned(bool on);

  void SetValue(int number) { SetFloat(number); }
  /** Without the decimals. */
  int GetValue() const;
  /** -0.0 waits for a number with a minus. */
  void SetFloat(double number);
  double GetFloat() const;

  /** A text without digits instead of the number, such as "Off", or nothing at all. The next number
   *  takes its place. */
  void ShowInstead(const tString& text);
  /** False while such a text stands there. */
  bool HasNumber() const;

  void BeginEdit() override;

 protected:
  void Accept() override;
  tString Shown() const override;

 private:
  void Layout();
  double InRange(double number) const;

  int min = 0, max = 99, decimals = 0;
  bool isSigned = false;
  bool leftAligned = false;
};
