#include "dialogs/nav/map_dialogs.h"

#include "ui/toolkit/shell.h"
#include "ui/toolkit/window_factory.h"

void OpenDialog(tWindow& parent, const tWindowKey& key, std::any subject) {
  tWindowOrder order;
  order.key = key;
  order.container = tRef<tWindow>(&parent);
  order.subject = std::move(subject);
  if (const tWindowHandle dialog = MakeWindow(order)) Shell().OpenPopup(dialog);
}
