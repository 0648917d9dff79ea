#include "dialogs/setup/card_error_notice.h"

#include "core/text/translate.h"

tCardErrorNotice::tCardErrorNotice(const tWindowOrder& order)
    : tMessageBox(order, {.title = Tr("Error", order.language),
                          .text = Tr("Unrecognized MMC card format", order.language),
                          .icon = kErrorIcon,
                          .reportsExit = false}) {}
