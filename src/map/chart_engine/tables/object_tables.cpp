#include "map/chart_engine/tables/object_tables.h"

#include <bit>

#include "core/kernel_lock.h"

namespace chart {
namespace {

constexpr size_t kLongestName = 31;

std::optional<tObjectKind> KindOf(uint16_t code) {
  switch (code >> 5 & 0x7F) {
    case 0:
      return tObjectKind::Port;
    case 17:
      return tObjectKind::TideStation;
    case 25:
      return tObjectKind::CurrentStation;
    case 1:
    case 2:
    case 9:
      return tObjectKind::Other;
    default:
      return {};
  }
}

}  // namespace

bool tObjectFilter::Admits(const tChartObject& object) const {
  return kind.value_or(object.kind) == object.kind &&
         (rank == tRank::Any || (rank == tRank::WithMaster) == (object.master != 0));
}

int tObjectTables::tTable::NumberAt(uint32_t offset) const {
  if (offset < kHeadSize || count == 0) return 0;
  const uint32_t index = (offset - kHeadSize) / recordSize;
  return index < count ? static_cast<int>(index) + 1 : 0;
}

std::optional<tObjectTables::tTable> tObjectTables::ReadTable(tChartBytes& bytes,
                                                              uint64_t position) {
  tCursor in(bytes, position);
  const tTable table{in.Position(), in.U32(), in.U16(), in.Skip(2).U16(), in.U16()};
  if (!in.Seek(position + table.length) || table.recordSize == 0 ||
      table.length < tTable::kHeadSize + uint64_t{table.recordSize} * table.count)
    return {};
  return table;
}

std::optional<tObjectTables> tObjectTables::Open(tChartBytes& bytes, uint32_t position) {
  tObjectTables found(bytes, position);
  tCursor in(bytes, position + uint64_t{10});
  for (int left = in.U16(); left > 0 && in; --left) {
    const auto table = ReadTable(bytes, uint64_t{position} + in.U32());
    if (table && table->type < kTypes && found.tables[table->type].length == 0)
      found.tables[table->type] = *table;
  }
  for (int type = kTextTables; type <= kObjects; ++type) {
    if (!in || found.tables[type].length == 0) return {};
  }
  return found;
}

tCursor tObjectTables::At(const tTable& table, uint32_t offset) const {
  tCursor in(*bytes, uint64_t{table.start} + offset);
  if (offset < tTable::kHeadSize || offset >= table.length) in.Fail();
  return in;
}

tCursor tObjectTables::Record(const tTable& table, int number) const {
  if (number < 1 || number > table.count) return At(table, 0);
  return At(table, tTable::kHeadSize + static_cast<uint32_t>(number - 1) * table.recordSize);
}

std::optional<tChartObject> tObjectTables::Object(int number) const {
  tCursor links = Record(tables[kObjects], number);
  tCursor description = At(tables[kObjects], links.U32());
  tCursor place = At(tables[kPlaces], links.U32());
  tCursor naming = At(tables[kNames], links.U32());
  tCursor name = At(tables[kNames], naming.U32());

  tChartObject object;
  object.number = number;
  object.code = description.U16();
  object.place = place.Point();
  object.name = name.Text(kLongestName);
  object.master = tables[kObjects].NumberAt(naming.U32());
  const tPoint shift{description.I16(), description.I16()};
  const auto kind = KindOf(object.code);
  if (!description || !place || !naming || !name || !kind || !IsOnEarth(object.place)) return {};
  object.kind = *kind;
  object.symbolPlace = object.place + shift;
  return object;
}

void tObjectTables::Collect(const tBox& metres, const tObjectFilter& filter,
                            std::vector<tChartObject>& found) const {
  const tTable& places = tables[kPlaces];
  int first = 1;
  for (int last = places.count; first <= last;) {
    const int middle = (first + last) / 2;
    if (Record(places, middle).I32() < metres.low.x)
      first = middle + 1;
    else
      last = middle - 1;
  }
  for (int number = first;; ++number) {
    KernelSafePoint();
    tCursor in = Record(places, number);
    const tPoint place = in.Point();
    const uint32_t offset = in.U32();
    if (!in || place.x > metres.high.x) return;
    if (!metres.Contains(place)) continue;
    auto object = Object(tables[kObjects].NumberAt(offset));
    if (object && filter.Admits(*object)) found.push_back(std::move(*object));
  }
}

std::vector<tChartObject> tObjectTables::ObjectsIn(const tBox& metres,
                                                   const tObjectFilter& filter) const {
  std::vector<tChartObject> found;
  if (metres.Wraps()) {
    Collect({metres.low, {kMaxX, metres.high.y}}, filter, found);
    Collect({{-kMaxX, metres.low.y}, metres.high}, filter, found);
  } else {
    Collect(metres, filter, found);
  }
  return found;
}

std::vector<tChartObject> tObjectTables::Objects(const tObjectFilter& filter) const {
  std::vector<tChartObject> found;
  for (int number = 1; number <= tables[kNames].count; ++number) {
    auto object = Object(tables[kObjects].NumberAt(Record(tables[kNames], number).Skip(8).U32()));
    if (object && filter.Admits(*object)) found.push_back(std::move(*object));
  }
  return found;
}

std::vector<tObjectTables::tAttributeValue> tObjectTables::Attributes(int object) const {
  const tTable& objects = tables[kObjects];
  tCursor in = At(objects, Record(objects, object).U32());
  std::vector<tAttributeValue> values(in.Skip(6).U16());
  for (auto& value : values) value = {in.U16(), in.U32()};
  if (!in || in.Position() > objects.start + objects.length) return {};
  return values;
}

std::optional<uint32_t> tObjectTables::Attribute(int object, uint16_t attribute) const {
  for (const tAttributeValue& entry : Attributes(object)) {
    if (entry.attribute == attribute) return entry.value;
  }
  return {};
}

std::optional<tObjectTables::tTable> tObjectTables::TextTable(uint16_t kind) const {
  for (int number = 1; number <= tables[kTextTables].count; ++number) {
    tCursor in = Record(tables[kTextTables], number);
    if (in.U16() != kind) continue;
    const uint32_t start = in.U32(), end = in.U32();
    tCursor head(*bytes, uint64_t{directory} + start);
    const tTable texts{head.Position(), end - start, kind, head.Skip(8).U16(), head.U16()};
    if (in && head && start < end) return texts;
  }
  return {};
}

/** Hangs attributes under their groups, the newest first. */
class tObjectTables::tServiceTree {
 public:
  tServiceTree(const tObjectTables& owner, const tTable& texts) : owner(owner), texts(texts) {}

  void Add(uint16_t attribute) {
    std::vector<tNode> chain;
    uint16_t number = attribute;
    // The limit also ends a chain of groups that runs in a circle.
    while (nodes.size() + chain.size() < kMostNodes) {
      const bool isGroup = !chain.empty();
      tCursor in = owner.Record(owner.tables[isGroup ? kGroups : kAttributes], number);
      chain.push_back({number, isGroup, in.Skip(2).U16(), in.U16()});
      if (!in) return;
      number = chain.back().parent;
      if (number != 0 && !HasGroup(number)) continue;
      nodes.insert(nodes.begin(), chain.begin(), chain.end());
      return;
    }
  }

  std::vector<tService> Under(uint16_t group) const {
    std::vector<tService> services;
    for (const tNode& node : nodes) {
      if (node.parent != group) continue;
      services.push_back({owner.At(texts, owner.Record(texts, node.text).U16()).Text(kLongestName),
                          node.isGroup ? Under(node.number) : std::vector<tService>()});
    }
    return services;
  }

 private:
  static constexpr size_t kMostNodes = 100;
  struct tNode {
    uint16_t number;
    bool isGroup;
    uint16_t text;
    uint16_t parent;
  };

  bool HasGroup(uint16_t number) const {
    return std::ranges::any_of(nodes, [&](auto& n) { return n.isGroup && n.number == number; });
  }

  const tObjectTables& owner;
  const tTable texts;
  std::vector<tNode> nodes;
};

std::vector<tService> tObjectTables::Services(int object) const {
  constexpr uint16_t kServiceNames = 1;
  const auto texts = TextTable(kServiceNames);
  if (!texts) return {};
  tServiceTree tree(*this, *texts);
  for (const tAttributeValue& entry : Attributes(object)) tree.Add(entry.attribute);
  return tree.Under(0);
}

std::optional<uint32_t> tObjectTables::FindStation(int object, tStations table) const {
  for (int number = 1; number <= tables[kKeys].count; ++number) {
    tCursor in = Record(tables[kKeys], number);
    if (in.U16() != static_cast<uint16_t>(table)) continue;
    const auto record = Attribute(object, in.U16());
    return record == 0u ? std::nullopt : record;
  }
  return {};
}

std::optional<tStationRecord> tObjectTables::Station(tStations which, uint32_t record) const {
  const tTable& table = tables[static_cast<size_t>(which)];
  if (table.NumberAt(record) == 0) return {};
  tCursor entry = At(table, record);
  const uint16_t method = entry.U16();
  tCursor in = At(table, entry.U32());
  tStationRecord station{method, in.U16(), in.U32(), std::vector<uint8_t>(in.U16())};
  in.Read(station.data);
  if (!in) return {};
  return station;
}

std::optional<std::vector<uint8_t>> tObjectTables::Block(uint16_t id) const {
  const tTable& table = tables[kBlocks];
  // They lie in the order of their ids as a rule, so the search begins where it should be.
  for (int tried = 0; tried < table.count; ++tried) {
    tCursor entry = Record(table, (id + tried) % table.count + 1);
    if (entry.U16() != id) continue;
    std::vector<uint8_t> block(entry.U16());
    tCursor in = At(table, entry.U32());
    in.Read(block);
    if (in) return block;
    break;
  }
  return {};
}

std::optional<double> PackedFloat(std::span<const uint8_t> data, size_t offset) {
  constexpr int kBias = 127, kWidestExponent = 32;
  if (offset > data.size() || data.size() - offset < 4) return {};
  const auto bits = LoadLittle<uint32_t>(&data[offset]);
  const int exponent = bits >> 23 & 0xFF;
  if (exponent == 0) return 0;
  if (std::abs(exponent - kBias) > kWidestExponent) return {};
  return std::bit_cast<float>(bits);
}

}  // namespace chart
