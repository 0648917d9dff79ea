#include "userdata/settings/nav_destination.h"

#include "core/text/translate.h"

tString ShownName(const tString& stored, tLanguage language) {
  if (stored == "Cursor") return Tr("Cursor", language);
  if (stored == "Anchor") return Tr("Anchor", language);
  return stored;
}
