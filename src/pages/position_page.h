#pragma once

#include <vector>

#include "core/geo/position_format.h"
#include "ui/toolkit/window.h"
#include "ui/toolkit/window_names.h"

/** Where the unit is, in letters as large as the page has room for. Two pages of it show the user's
 *  two notations. */
class tPositionPage : public tWindow {
 public:
  static constexpr tWindowKey kFirst{kPositionPage};
  static constexpr tWindowKey kSecond{kSecondPositionPage};

  explicit tPositionPage(const tWindowOrder& order);

  void OnDataChanged() override;
  void OnTimer(int event) override;
  void Draw() override;

 private:
  void ReadPosition();
  struct tLabelStyle {
    int font;
    int height;
  };
  tLabelStyle LabelStyle() const;
  /** The boxes for the lines of the position. */
  std::vector<tRect> Boxes() const;
  /** In which all lines fit into their boxes. */
  int ValueFont(const std::vector<tRect>& boxes) const;

  tPositionFormat format;
  tPositionText text;
};
