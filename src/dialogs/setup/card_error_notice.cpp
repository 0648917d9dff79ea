#include "dialogs/setup/card_error_notice.h"

#include <algorithm>

#include "core/text/translate.h"
#include "graphics/graphics.h"
#include "ui/toolkit/message_box.h"

namespace {
constexpr int kFont = 12;
constexpr int kLongestLine = 400;
constexpr int kIconSide = 43;
}  // namespace

void tCardErrorNotice::Open() {
  SetTitle(Tr("Error", Language()));
  tSize size;
  tGraphics::WrapText(kFont, Tr("Unrecognized MMC card format", Language()), kLongestLine, text,
                      size);
  const int halfWidth = size.width / 2;
  const int halfHeight = std::max(size.height, kIconSide) / 2;
  SetPlace({372 - halfWidth, 295 - halfHeight, 428 + halfWidth, 324 + halfHeight});
  textMiddle = {416, 318};
  iconMiddle = {textMiddle.x - halfWidth - 24, textMiddle.y};
}

void tCardErrorNotice::Draw() {
  tWindow::Draw();
  Canvas().DrawIcon(iconMiddle.x, iconMiddle.y, kErrorIcon, true);
  Canvas().SelectFont(kFont);
  Canvas().DrawText(textMiddle.x, textMiddle.y, text, kTextCentred | kTextMiddle);
}
