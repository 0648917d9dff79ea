#include "make_map/writer/name_tables.h"

#include <sstream>
#include <tuple>

#include "make_map/writer/text.h"

namespace mapmaker {
namespace {

constexpr int kFirstVersionWithLongEntries = 8;
constexpr const char* kSearchAll = "Search All";

/** The street that a record is a piece or an exit of; empty for all others. */
std::string StreetOf(const tRecord& record, const tDefinition& definition) {
  if (const auto* point = std::get_if<tPointRecord>(&record)) return point->exit->highway;
  const auto* road = std::get_if<tRoadRecord>(&record);
  constexpr uint32_t kOfStreets = kRoadStreet | kRoadStreets | kRoadPlace | kRoadPlaces;
  return road && (definition.fields & kOfStreets) ? road->name : "";
}

tBytes StringTable(const std::vector<std::string>& texts) {
  tOffsetTable table;
  for (const std::string& text : texts) table.Next().Text(text);
  return table.Bytes();
}

}  // namespace

tNameTables::tNameTables(const tMap& map) : map(map) {
  StringId("");
  PlaceIndex({});
  for (const tSection& section : map.sections) {
    if (section.isListed) CollectStreets(section.grid);
  }
  int number = 0;
  for (auto& [key, street] : streets) street.number = ++number;
}

void tNameTables::CollectStreets(const tGrid& grid) {
  for (const tBlock& block : grid.blocks) {
    CollectStreets(block.inner);
    for (const auto& [definition, records] : block.records) {
      for (const tRecord& record : records) {
        const std::string name = StreetOf(record, map.definitions.at(definition));
        if (!name.empty()) streets.emplace(SortKey(name), tStreet{name});
      }
    }
  }
}

int tNameTables::StringId(const std::string& text) { return strings.Number(text); }

std::vector<int> tNameTables::WordIds(const std::string& text) {
  std::vector<int> ids;
  std::istringstream words(text);
  for (std::string word; words >> word;) ids.push_back(StringId(word));
  return ids;
}

int tNameTables::PlaceIndex(const tPlace& place) {
  postalCodes.Number(place.postalCode);
  return places.Number(place);
}

int tNameTables::StreetNumber(const std::string& name) const {
  const auto found = streets.find(SortKey(name));
  return found == streets.end() ? 0 : found->second.number;
}

tBytes tNameTables::Strings() const { return StringTable(strings.values); }
tBytes tNameTables::PostalCodes() const { return StringTable(postalCodes.values); }

tBytes tNameTables::Localities() {
  using tKey = std::tuple<std::u16string, std::u16string, std::u16string, std::u16string>;
  std::map<tKey, std::vector<tPlace>> sorted;
  for (const tPlace& p : places.values) {
    sorted[{SortKey(p.city), SortKey(p.country), SortKey(p.state), SortKey(p.county)}].push_back(p);
  }
  tOffsetTable table;
  int index = 0;
  for (const auto& [key, alike] : sorted) {
    const tPlace& first = alike.front();
    table.Next().Text(first.city).Text(first.county).Text(first.state).Text(first.country).U24(0);
    for (const tPlace& place : alike) localityOf[place] = {index, table.LastOffset()};
    ++index;
  }
  return table.Bytes();
}

tBytes tNameTables::Places() const {
  tBytes out;
  out.Packed(places.values.size());
  for (const tPlace& place : places.values) {
    out.U24(localityOf.at(place).index).U24(postalCodes.numbers.at(place.postalCode));
  }
  return out;
}

void tNameTables::WriteSegment(tBytes& out, const tListed& segment) const {
  constexpr int kLocalitiesFollow = -1;
  const uint32_t fields = map.definitions[segment.definition].fields;
  const auto& road = std::get<tRoadRecord>(*segment.record);
  out.Packed(segment.definition).Packed(segment.offset);
  if (map.version < kFirstVersionWithLongEntries) {
    out.Packed(0);
  } else if (fields & (kRoadPlace | kRoadPlaces)) {
    const tPlace& right = *(fields & kRoadPlaces ? road.placeOnTheRight : road.place);
    out.U32(kLocalitiesFollow).U32(localityOf.at(*road.place).offset);
    out.U32(localityOf.at(right).offset);
  } else {
    out.U32(0);
  }
}

tBytes tNameTables::Streets(size_t at) const {
  tBytes out, records;
  if (streets.empty()) return out.Packed(0);
  std::vector<std::vector<tListed>> segments(streets.size() + 1);
  for (const tListed& entry : listed) {
    if (!std::holds_alternative<tRoadRecord>(*entry.record)) continue;
    const std::string name = StreetOf(*entry.record, map.definitions[entry.definition]);
    segments[StreetNumber(name)].push_back(entry);
  }
  out.Packed(segments.size());
  const size_t recordsAt = at + out.Size() + 4 * segments.size();
  out.U32(0);
  for (const auto& [key, street] : streets) {
    out.U32(recordsAt + records.Size());
    records.Text(street.name);
    if (map.version < kFirstVersionWithLongEntries) records.Text("").U8(0);
    records.Packed(segments[street.number].size());
    for (const tListed& segment : segments[street.number]) WriteSegment(records, segment);
  }
  return out.Append(records);
}

tBytes tNameTables::Highways() const {
  std::map<int, std::multimap<int, tListed>> exitsByStreetAndOrder;
  for (const tListed& entry : listed) {
    const auto* point = std::get_if<tPointRecord>(entry.record);
    if (!point || point->exit->highway.empty()) continue;
    exitsByStreetAndOrder[StreetNumber(point->exit->highway)].emplace(point->exit->order, entry);
  }
  tOffsetTable table;
  for (const auto& [street, exits] : exitsByStreetAndOrder) {
    tBytes& out = table.Next().Packed(street).Packed(exits.size());
    for (const auto& [order, exit] : exits) out.U32(exit.offset).U16(order).U16(exit.definition);
  }
  return table.Bytes();
}

tBytes tNameTables::CategoryList(std::vector<tListed> entries) const {
  constexpr size_t kLongestName = 31;
  const size_t stride = map.version >= kFirstVersionWithLongEntries ? 39 : map.version >= 4 ? 6 : 8;
  const auto nameOf = [](const tListed& entry) -> const std::string& {
    return std::get<tPointRecord>(*entry.record).name;
  };
  std::multimap<std::u16string, tListed> sorted;
  for (const tListed& entry : entries) sorted.emplace(SortKey(nameOf(entry)), entry);
  tBytes out;
  out.Packed(sorted.size());
  for (const auto& [key, entry] : sorted) {
    const size_t end = out.Size() + stride;
    out.U16(entry.definition).U32(entry.offset);
    if (map.version >= kFirstVersionWithLongEntries) {
      out.Text(MarkupText(nameOf(entry)).size() <= kLongestName ? nameOf(entry) : "");
    }
    out.FillTo(end);
  }
  return out;
}

tBytes tNameTables::Categories() const {
  std::map<int, std::vector<tListed>> byDefinition;
  std::vector<tListed> all;
  for (const tListed& entry : listed) {
    const auto* point = std::get_if<tPointRecord>(entry.record);
    if (!point || point->name.empty()) continue;
    if (!(map.definitions[entry.definition].searchFlags & kOffered)) continue;
    byDefinition[entry.definition].push_back(entry);
    all.push_back(entry);
  }
  tBytes index, lists;
  if (all.empty()) return index.Packed(0);
  index.Packed(byDefinition.size() + 1);
  const auto add = [&](const std::string& name, const std::string& secondName,
                       const std::vector<tListed>& entries) {
    const tBytes list = CategoryList(entries);
    index.Text(name).Text(secondName).Packed(1).U16(entries.front().definition);
    index.Packed(lists.Size()).Packed(list.Size());
    lists.Append(list);
  };
  for (const auto& [definition, entries] : byDefinition) {
    add(map.definitions[definition].group, map.definitions[definition].layerName, entries);
  }
  add(kSearchAll, "", all);
  return index.Append(lists);
}

}  // namespace mapmaker
