#include "sonar/logs/log_title.h"

#include "core/text/date_text.h"
#include "core/text/translate.h"
#include "storage/card_names.h"
#include "storage/flash_proxy.h"

tString RecordingNote(const tString& path, int secondsLeft) {
  const tString left = FormatTime(tDateTime(secondsLeft), tTimeFormat::Elapsed, true);
  return " - [" + WithoutFolders(path) + "] " + Tr("%s remaining", {left});
}

tString PlayingNote(const tPlayedRecording& played) {
  if (!played.on) return {};
  const bool hasFile = played.file != tFileInfo::kNoFile;
  return " - [" +
         (hasFile ? tFlashProxy().GetFileInfoById(played.file).name : Tr("Simulator Mode")) + "]";
}
