#include "userdata/settings/nav_destination.h"

#include "core/text/translate.h"

tString ShownName(const tString& stored) {
  if (stored == "Cursor") return Tr("Cursor");
  if (stored == "Anchor") return Tr("Anchor");
  return stored;
}
