#pragma once

#include "core/geo/position_format.h"
#include "ui/toolkit/window.h"

/** Where the unit is, in large letters. Two pages of it show the user's two notations. */
class tPositionPage : public tWindow {
 public:
  static constexpr tWindowKey kFirst{kPageWindow, 3000};
  static constexpr tWindowKey kSecond{kPageWindow, 3001};

  explicit tPositionPage(const tWindowOrder& order);

  void OnDataChanged() override;
  void OnTimer(int event) override;
  void Draw() override;

 private:
  void ReadPosition();

  tPositionFormat format;
  tPositionText text;
};
