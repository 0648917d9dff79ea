#include "map/chart_engine/file/chart_file.h"

#include "core/checksum.h"
#include "map/chart_engine/file/record.h"

namespace chart {

std::unique_ptr<tChartFile> tChartFile::Open(std::unique_ptr<tChartSource> source, tFormat format) {
  std::unique_ptr<tChartFile> file(new tChartFile(std::move(source), format));
  if (!(format == tFormat::Nv2 ? file->OpenNv2() : file->OpenLegacy())) return nullptr;
  return file;
}

bool tChartFile::OpenNv2() {
  if (!HasSoundHeader() || !ReadInformation() || !ReadMaps()) return false;
  texts.Open();
  const auto containers = FindRecord(bytes, tRecord::kContainers);
  if (containers && containers->Length() >= 4)
    tables = tObjectTables::Open(bytes, tCursor(bytes, containers->start).U32());
  return true;
}

bool tChartFile::HasSoundHeader() {
  constexpr uint32_t kSignature = 0x081273AB, kSignatureAt = 4, kCheckedFrom = 130;
  constexpr uint16_t kShortest = 6;
  tCursor in(bytes, kSignatureAt);
  if (in.U32() != kSignature) return false;
  const uint16_t length = in.Seek(kCheckedFrom).U16();
  if (length < kShortest) return false;
  std::vector<uint8_t> checked(length - 2);
  in.Seek(kCheckedFrom).Read(checked);
  return in.U32() == Crc32(checked) && in;
}

bool tChartFile::ReadInformation() {
  constexpr uint32_t kShortest = 130, kNameAt = 25, kTextSize = 8;
  const auto record = FindRecord(bytes, tRecord::kInformation);
  if (!record || record->Length() < kShortest) return false;
  const uint32_t name = record->start + kNameAt;
  tCursor in(bytes, name);
  information.name = in.Text(kTextSize);
  information.edition = in.Seek(name + kTextSize).Text(kTextSize);
  information.bounds = {in.Seek(name + 2 * kTextSize).Point(), in.Point()};
  return in && IsOnEarth(information.bounds.low) && IsOnEarth(information.bounds.high);
}

bool tChartFile::ReadMaps() {
  constexpr uint32_t kMostMaps = 3000;
  const auto list = FindRecord(bytes, tRecord::kMaps);
  if (!list) return false;
  tCursor positions(bytes, list->start);
  for (uint32_t i = 0; i < std::min(list->Length() / 4, kMostMaps); ++i) {
    tCursor in(bytes, positions.U32());
    if (ReadRecord(in, bytes.Size()).Type() != tRecord::kMapHeader) return false;
    const tBox bounds{in.Skip(4).Point(), in.Point()};
    const tPoint size = in.Skip(4).Point();
    const uint32_t layers = in.Skip(4).U32();
    if (!in) return false;
    if (const auto map = tMap::Make(bounds, size, layers)) maps.push_back(*map);
  }
  return true;
}

bool tChartFile::OpenLegacy() {
  constexpr uint32_t kSignature = 0x86429753, kSignatureAt = 4, kContainerAt = 54;
  constexpr uint16_t kHeaderSize = 58;
  if (!FindCell()) return false;
  tCursor in(bytes, kSignatureAt);
  if (in.U32() != kSignature || !ReadTiles()) return false;
  const uint32_t container = in.Seek(kContainerAt).U32();
  if (in.Seek(0).U16() == kHeaderSize && container >= kHeaderSize)
    tables = tObjectTables::Open(bytes, container);
  return true;
}

bool tChartFile::FindCell() {
  constexpr uint16_t kCellTag = 0xF001, kEndTag = 0xFFFF;
  constexpr uint32_t kLongestHeader = 1'000'000;
  for (tCursor in(bytes, 0); in && in.Position() < kLongestHeader;) {
    const uint16_t tag = in.U16(), length = in.U16();
    if (tag == kEndTag) break;
    if (tag != kCellTag) {
      in.Skip(length);
      continue;
    }
    const uint32_t cell = in.U32();
    if (!in || cell >= std::min(kLongestHeader, bytes.Size())) break;
    bytes.SetBase(cell);
    return true;
  }
  return false;
}

bool tChartFile::ReadTiles() {
  constexpr uint8_t kMarker = 0xED, kEnd = 255;
  constexpr uint32_t kBias = 0x2000000;
  constexpr int kMostTiles = 400;
  tCursor list(bytes, 0);
  if (list.Seek(list.U16() + 3).U8() != kMarker) return false;
  for (int i = 0; i < kMostTiles; ++i) {
    const uint32_t position = list.U24();
    if (list.U8() == kEnd) break;
    tCursor in(bytes, position + 6);
    const auto edge = [&] { return static_cast<int32_t>(in.U32() - kBias); };
    const tBox bounds{{edge(), edge()}, {edge(), edge()}};
    const int32_t size = in.Skip(2).U16();
    const uint32_t base = in.U24();
    if (!list || !in) return false;
    if (const auto map = tMap::Make(bounds, {size, size}, base)) maps.push_back(*map);
  }
  return true;
}

}  // namespace chart
