#include "recordings/log_title.h"

#include "core/text/date_text.h"
#include "core/text/translate.h"
#include "storage/card_names.h"
#include "storage/flash_proxy.h"

tString LogNote(const tPlayedRecording& played, bool isRecorded, const tString& path,
                tLogRecorder& recorder) {
  if (played.on) {
    const bool hasFile = played.file != tFileInfo::kNoFile;
    return " - [" +
           (hasFile ? tFlashProxy().GetFileInfoById(played.file).name : Tr("Simulator Mode")) + "]";
  }
  if (!isRecorded) return {};
  const tString left = FormatTime(tDateTime(recorder.SecondsLeft()), tTimeFormat::Elapsed, true);
  return " - [" + WithoutFolders(path) + "] " + Tr("%s remaining", {left});
}
