#include "recordings/log_path.h"

#include "core/text/date_text.h"
#include "core/text/number_text.h"
#include "nav/present.h"
#include "storage/card_names.h"
#include "storage/fat/fat_files.h"
#include "storage/flash_proxy.h"

namespace {

bool Exists(const tString& path) {
  tFatStat file;
  return FatStat(path.ToUtf8(), file) == 0;
}

/** The base ends in the bracket that the number follows. */
tString FirstFreeName(tLogPath path) {
  const tString stem = path.base;
  for (int number = 0;; ++number) {
    path.base = stem + IntText(number) + "]";
    if (!Exists(path.Joined())) return path.Joined();
  }
}

}  // namespace

tString tLogPath::Joined() const {
  return tString(tUnit(static_cast<char>('A' + drive))) + ":\\" + directory + base + extension;
}

tLogPath SplitLogPath(const tString& path) {
  tLogPath parts;
  tString rest = path;
  const auto takeUpTo = [&](int last) {
    tString taken = rest;
    taken.Truncate(last + 1);
    if (last >= 0) rest.Delete(0, last);
    return taken;
  };
  if (path.FindString(":\\") == 1) parts.drive = takeUpTo(2)[0].code - 'A';
  parts.directory = takeUpTo(rest.ReverseFindChar('\\'));
  const int dot = rest.ReverseFindChar('.');
  parts.base = takeUpTo((dot < 0 ? rest.Length() : dot) - 1);
  parts.extension = rest;
  return parts;
}

tString LogPathOf(const tLogKind& kind, int drive, const tString& base) {
  return tLogPath{drive, tString(kind.folder) + "\\", LegalCardName(base), kind.extension}.Joined();
}

tString MakeDefaultLogName(const tLogKind& kind, int drive) {
  const tVolumeInfo card = tFlashProxy().GetVolumeInfo(drive);
  if (!card.mounted || card.freeBytes <= 0) return LogPathOf(kind, drive, {});
  tString base = kind.stem;
  if (const tPresent now = PresentNow(); now.isTimeSet) {
    base += FormatDate(now.time.local, kDateTimeFormats.Load().date, true) + " ";
  }
  return FirstFreeName(SplitLogPath(LogPathOf(kind, drive, base + "[")));
}

tString NextLogName(const tString& path) {
  tLogPath next = SplitLogPath(path);
  if (const int bracket = next.base.ReverseFindChar('['); bracket >= 0) next.base.Truncate(bracket);
  next.base += '[';
  return FirstFreeName(next);
}
