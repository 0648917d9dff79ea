#include "make_chart/writer/nv2_records.h"

#include <stdexcept>

namespace chartmaker {
namespace {

constexpr uint16_t kMarked = 1 << 15;
constexpr size_t kItemsInABox = 8;
constexpr size_t kFirstTextCode = 9;
constexpr size_t kTextsInARecord = 48;
constexpr size_t kLongestText = 1023;

tBytes Indexed(size_t position, std::span<tBoxed> items, bool isInMetres) {
  tBox all;
  for (const tBoxed& item : items) all.Add(item.box.Ring());
  tBytes box;
  isInMetres ? AddBounds(box, all) : AddUnitBox(box, all);
  position += Record(tRecordType::IndexBox, box).Size() + sizeof(uint32_t);

  tBytes inside;
  if (items.size() <= kItemsInABox) {
    for (const tBoxed& item : items) inside.Append(item.records);
  } else {
    const auto [first, second] = Halved(items, all, [](const tBoxed& item) {
      return tPoint{item.box.x0 + item.box.x1, item.box.y0 + item.box.y1};
    });
    inside = Indexed(position, first, isInMetres);
    inside.Append(Indexed(position + inside.Size(), second, isInMetres));
  }
  box.U32(position + inside.Size());
  return Record(tRecordType::IndexBox, box, isInMetres ? kInMetres : 0).Append(inside);
}

}  // namespace

tBytes& AddCount(tBytes& bytes, int64_t count, int width) {
  return width == 1 ? bytes.U8(count) : width == 2 ? bytes.U16(count) : bytes.U32(count);
}

tBytes Record(tRecordType type, const tBytes& body, uint16_t flags, int width) {
  while (body.Size() >> 8 * width) width *= 2;
  tBytes record;
  record.U16(kMarked | flags | width / 2 << 6 | static_cast<uint16_t>(type));
  return AddCount(record, body.Size(), width).Append(body);
}

tBytes EndRecord() { return Record(tRecordType::Link, tBytes().U32(-1)); }

tBytes& AddUnitBox(tBytes& bytes, const tBox& box) {
  return bytes.U16(box.x0).U16(box.y0).U16(box.x1).U16(box.y1);
}

void AppendIndexed(tBytes& file, std::span<tBoxed> items, bool isInMetres) {
  if (!items.empty()) file.Append(Indexed(file.Size(), items, isInMetres));
}

uint16_t tTextPool::CodeOf(std::string_view utf8) {
  const size_t next = kFirstTextCode + texts.size();
  if (next > UINT16_MAX) throw std::runtime_error("too many texts for one chart");
  const auto [entry, isNew] = codes.emplace(Latin1(utf8).substr(0, kLongestText), next);
  if (isNew) texts.push_back(entry->first);
  return entry->second;
}

tBytes tTextPool::Records() const {
  tBytes records;
  for (size_t first = 0; first < texts.size(); first += kTextsInARecord) {
    const size_t end = std::min(first + kTextsInARecord, texts.size());
    tBytes body;
    body.U16(kFirstTextCode + first).U16(kFirstTextCode + end - 1);
    for (size_t i = first; i < end; ++i) {
      AddCharacters(body.U16(kFirstTextCode + i).U16(texts[i].size()), texts[i]);
    }
    records.Append(Record(tRecordType::Texts, body));
  }
  return records.Append(EndRecord());
}

}  // namespace chartmaker
