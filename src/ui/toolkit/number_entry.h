#pragma once

#include "ui/toolkit/text_entry.h"

/** A number, digit by digit. What is typed or set beyond the range becomes its nearest end. */
class tNumberEntry : public tTextEntry {
 public:
  explicit tNumberEntry(const tRect& place);
  tControlKind GetKind() const override { return tControlKind::NumberEntry; }

  /** The range is that of whole numbers: 0 to 9 with one decimal ends at 9.9. */
  void SetFormat(int min, int max, int decimals = 0, bool isSigned = false);
  /** From the left, without zeros in front. */
  void SetLeftAligned(bool on);

  void SetValue(int number) { SetFloat(number); }
  /** Without the decimals. */
  int GetValue() const;
  void SetFloat(double number);
  double GetFloat() const;

  /** A text instead of the number, such as "Off", or nothing at all. The next number takes its
   *  place. */
  void ShowInstead(const tString& text);

 protected:
  void Accept() override;

 private:
  tString Written(double number) const;
  void Layout();

  int min = 0, max = 99, decimals = 0;
  bool isSigned = false;
  bool leftAligned = false;
};
