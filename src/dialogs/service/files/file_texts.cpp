#include "dialogs/service/files/file_texts.h"

#include "core/date_time.h"
#include "core/text/date_text.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "storage/file_type.h"
#include "storage/flash_proxy.h"

namespace {

/** By tFileType. */
constexpr const char* kTypeNames[] = {
    "Unknown file type",
    "Background At5 Map",
    "Sonar chart log",
    "User data backup",
    "Text",
    "Application",
    "User data",
    "Boot application",
    "Boot application",
    "Auto-load application",
    "At5 map",
    "Reprogramming options",
    "Thalassor map",
    "Sonar color file",
    "Raster Map",
    "Demo sonar log",
    "At5 Master Definition Registry",
    "At5 Master Definition Library",
    "PNG file",
    "JPG file",
    "GIF file",
    "WAV file",
    "OGG file",
    "WMA file",
    "MP3 file",
    "AAC file",
    "Velmarix Update file",
    "Velmarix Update file",
    "SPX file",
    "PCM file",
    "Playlist",
    "GPX file",
    "CSV file",
    "OV2 file",
    "Overlay Data Configuration File",
    "Gauge skin file",
    "Radar log",
    "Ice Demo Sonar Log",
    "Demo Radar Log",
    "Demo Overlay Data File",
    "Demo Map File",
};
static_assert(std::ssize(kTypeNames) == kDemoMapFile + 1);

}  // namespace

tString SizeText(std::int64_t bytes) {
  return FormatByteSize(bytes, Tr("MB"), Tr("KB"), Tr(" bytes"));
}

tString FileDateText(const tFileInfo& file) {
  if (file.time == 0) return {};
  return FormatDate(tDateTime(file.time), kDateTimeFormats.Load().date, true);
}

tString FileTypeText(int fileType) {
  const bool isKnown = fileType >= 0 && fileType < std::ssize(kTypeNames);
  return Tr(kTypeNames[isKnown ? fileType : kUnknownFile]);
}

tString DriveText(int drive) {
  const tFlashProxy flash;
  const tString free = SizeText(flash.GetVolumeInfo(drive).freeBytes);
  return flash.GetVolumeLabel(drive) + "  (" + free + " " + Tr("free") + ")";
}
