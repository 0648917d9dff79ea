#include "map/chart/open_chart.h"

#include "storage/file_reader.h"
#include "storage/file_type.h"
#include "storage/flash_proxy.h"

namespace {

tMutex gMutex(tLockRank::ChartEngine);
int gNesting = 0;
tFileInfo gInfo;
tFileReader gReader;
std::unique_ptr<chart::tChartFile> gFile;

/** Opens the file only when the engine lacks a page of it. */
class tDriveSource : public chart::tChartSource {
 public:
  std::uint32_t Size() const override { return gInfo.size; }

  bool Read(std::uint32_t position, std::span<std::uint8_t> out) override {
    if (gReader.IsClosed() && !gReader.Open(gInfo.fileId, false)) return false;
    gReader.Seek(static_cast<std::int32_t>(position));
    gReader.ReadBytes(out);
    return !gReader.IsClosed() && gReader.Size() == gInfo.size &&
           std::cmp_equal(gReader.Position(), position + out.size());
  }
};

chart::tFormat FormatOf(tString name) {
  name.ToLower();
  return name.FindString("nv2", 1) > 0 ? chart::tFormat::Nv2 : chart::tFormat::Legacy;
}

}  // namespace

tString ChartNameOf(const tFileInfo& file) {
  return tString(tUnit(static_cast<char>('A' + file.volume))) + ":\\" + file.name;
}

tFileInfo FindChartFile(const tString& name) {
  constexpr std::int32_t kTooShort = 512;
  const bool hasDrive = name.FindString(":\\") == 1;
  const tString bareName = hasDrive ? name.Mid(3, name.Length() - 1) : name;
  tFileInfo first, namesake;
  for (const tFileInfo& file : tFlashProxy().Files()) {
    if (file.fileType != kChartFile || file.busy || file.size <= kTooShort) continue;
    if (ChartNameOf(file) == name) return file;
    if (first.fileId == tFileInfo::kNoFile) first = file;
    if (namesake.fileId == tFileInfo::kNoFile && file.name == bareName) namesake = file;
  }
  return namesake.fileId == tFileInfo::kNoFile ? first : namesake;
}

tOpenChart::tOpenChart() : lock(gMutex) { ++gNesting; }

tOpenChart::~tOpenChart() {
  if (--gNesting == 0) gReader.Close();
}

chart::tChartFile* tOpenChart::File() const { return gFile.get(); }

std::int32_t tOpenChart::Id() const { return gInfo.fileId; }

const chart::tObjectTables* tOpenChart::TablesOf(std::int32_t id) const {
  return gFile && id == Id() ? gFile->Tables() : nullptr;
}

void tOpenChart::Choose(const tString& name) {
  Close();
  gInfo = FindChartFile(name);
  if (gInfo.fileId != tFileInfo::kNoFile)
    gFile = chart::tChartFile::Open(std::make_unique<tDriveSource>(), FormatOf(gInfo.name));
}

void tOpenChart::Close() {
  gFile.reset();
  gReader.Close();
  gInfo = {};
}

tString FromChartText(std::string_view latin1) {
  tString text;
  for (const char letter : latin1) text += tUnit(letter);
  return text;
}

tString TitleFromChartText(std::string_view latin1) {
  tString text = FromChartText(latin1);
  text.ToTitleCase();
  return text;
}
