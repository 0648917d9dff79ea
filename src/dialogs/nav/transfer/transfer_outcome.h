#pragma once

#include "core/text/string.h"
#include "instruments/layoutfile/layout_transfer.h"
#include "storage/file_info.h"
#include "userdata/user_data_transfer.h"

/** What the user is told when a transfer has ended; nothing without a text. */
struct tTransferOutcome {
  tString text = {};
  bool isError = true;
};

tTransferOutcome LoadOutcome(const tLoadReport& report);
tTransferOutcome SaveOutcome(tVolumeResult result, const tVolumeInfo& card);
tTransferOutcome LayoutOutcome(tLayoutResult result, const tVolumeInfo& card);
