#include <zlib.h>

#include <stdexcept>

#include "make_chart/make_chart.h"
#include "make_chart/writer/container.h"
#include "make_chart/writer/nv2_map.h"

namespace chartmaker {
namespace {

constexpr uint32_t kSignature = 0x081273AB;
constexpr size_t kMostMaps = 3000;
constexpr size_t kTitleBlock = 128;
constexpr size_t kMainRecords = kSignature >> 16;

/** Where the main records lead. */
struct tPositions {
  std::vector<size_t> maps;
  size_t texts = 0, container = 0;
};

tBytes& AddPadded(tBytes& bytes, std::string_view text, size_t size) {
  std::string padded = Latin1(text);
  padded.resize(size, ' ');
  return AddCharacters(bytes, padded);
}

tBytes TitleBlock(const std::string& title) {
  constexpr size_t kSize = 58, kChecksumAt = 54, kTitleAt = 34, kTitleSize = 20;
  tBytes block;
  AddPadded(block.U16(kSize).U16(kChecksumAt).FillTo(kTitleAt), title, kTitleSize);
  return block.U32(crc32(0, block.All().data() + 2, kChecksumAt - 2));
}

tBytes Information(const tChart& chart) {
  tBox all;
  for (const tMap& map : chart.maps) all.Add(map.bounds.Ring());
  tBytes body;
  AddPadded(AddPadded(body.FillTo(25), chart.title, 8), "1", 8);
  return AddBounds(body, all).FillTo(130);
}

tBytes FileStart(const tChart& chart, const tPositions& positions) {
  tBytes maps;
  for (const size_t position : positions.maps) maps.U32(position);
  tBytes start;
  start.U32(kTitleBlock).U32(kSignature).FillTo(kTitleBlock).Append(TitleBlock(chart.title));
  return start.FillTo(kMainRecords)
      .Append(Record(tRecordType::Maps, maps))
      .Append(Record(tRecordType::Languages, tBytes().FillTo(3).U32(positions.texts)))
      .Append(Record(tRecordType::Containers, tBytes().U32(positions.container)))
      .Append(Record(tRecordType::Information, Information(chart)))
      .Append(EndRecord());
}

}  // namespace

std::vector<uint8_t> Nv2File(const tChart& chart) {
  if (chart.maps.empty()) throw std::runtime_error("a chart needs a map");
  if (chart.maps.size() > kMostMaps) throw std::runtime_error("too many maps for one chart");
  // The start is written twice, since its size does not depend on the positions.
  tPositions positions{std::vector<size_t>(chart.maps.size())};
  tBytes file = FileStart(chart, positions);
  tTextPool texts;
  for (size_t i = 0; i < chart.maps.size(); ++i) {
    positions.maps[i] = AppendMap(file, chart.maps[i], texts);
  }
  positions.texts = file.Size();
  positions.container = file.Append(texts.Records()).Size();
  std::vector<uint8_t> bytes = file.Append(ContainerOf(chart)).All();
  std::ranges::copy(FileStart(chart, positions).All(), bytes.begin());
  return bytes;
}

}  // namespace chartmaker
