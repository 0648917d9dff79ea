#pragma once

#include "core/text/string.h"
#include "ui/toolkit/percent_bar.h"

/** How far some work has got, in the lower right corner over everything. One work at a time: the
 *  first that asks has it until it says that it is done. */
class tProgressOverlay {
 public:
  void Show(const tString& work, int percent);
  void Hide(const tString& work);
  void Draw(tCanvas& canvas);

 private:
  tString work;
  tRect box;
  tRef<tPercentBar> bar;
};
