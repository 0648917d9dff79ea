#include "dialogs/setup/card_error_notice.h"

#include "core/text/translate.h"

tCardErrorNotice::tCardErrorNotice(const tWindowOrder& order)
    : tMessageBox(order, {.title = Tr("Error"),
                          .text = Tr("Unrecognized MMC card format"),
                          .icon = kErrorIcon,
                          .reportsExit = false}) {}
