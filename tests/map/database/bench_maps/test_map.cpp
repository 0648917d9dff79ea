#include "map/database/bench_maps/test_map.h"

#include <map>

namespace {

/** The second variant is ours; the first leads nowhere. */
tBytes EntryList(const std::vector<std::pair<std::string, tBytes>>& entries) {
  tBytes list, pool;
  list.U8(0).U32(entries.size());
  for (const auto& [name, record] : entries) {
    list.Text(name).U32(2, 0xFFFFFF, 0, pool.size(), record.size());
    pool.Add(record);
  }
  return list.Add(pool);
}

tBytes Definitions(const tTestMap& map) {
  std::vector<std::pair<std::string, tBytes>> entries;
  for (const tTestDefinition& d : map.definitions) {
    tBytes record;
    record.U16(d.type).Text(d.group).Text(d.name).Scale(d.largestScale, 0);
    record.U16(d.layer, d.layer, 0).U8(d.subLevels, d.uses);
    if (map.version >= 6) record.U8(d.show);
    entries.emplace_back(d.name, record.Add(d.pattern));
  }
  return EntryList(entries);
}

tBytes Symbols(const tTestMap& map) {
  std::vector<std::pair<std::string, tBytes>> entries;
  for (const int colour : map.symbols) {
    entries.emplace_back(
        "square " + std::to_string(colour),
        tBytes().U8(0x80).U16(5, 5, 2, 2).U8(0).Add(std::string(25, char(colour))));
  }
  return EntryList(entries);
}

tBytes Sections(const tTestMap& map) {
  std::map<int, int> layers;
  for (const tTestDefinition& d : map.definitions)
    layers[d.layer] = std::max(layers[d.layer], d.subLevels);
  tBytes directory, pool;
  directory.Packed(map.sections.size());
  for (const tTestSection& s : map.sections) {
    tBytes bounds;
    bounds.Scale(s.largestScale, s.largestScale, s.closestGoodScale, 0).Packed(layers.size());
    for (const auto& [layer, subLevels] : layers) bounds.U16(layer).U8(subLevels);
    directory.Packed(pool.size(), 0);
    pool.U8(s.flags, s.kind, s.detail).Rect(s.place).U16(1).Text("section");
    pool.Packed(2).U32(0, 0, 0, 0).Packed(bounds.size(), 0, s.outline.size());
    for (const auto& [x, y] : s.outline) pool.U32(x, y);
    pool.Add(bounds).Add(s.grid);
  }
  return directory.Add(pool);
}

tBytes Streets(const tTestMap& map, tBytes& body) {
  tBytes index;
  index.Packed(map.streets.size() + 1).U32(0);
  for (const std::string& street : map.streets) {
    index.U32(body.size());
    map.version >= 8 ? body.Text("N " + street + " St") : body.Text(street).Text("St").U8(0x10);
    body.Packed(0);
  }
  return index;
}

tBytes Categories(const tTestMap& map, tBytes& body) {
  if (map.listedFeature < 0) return tBytes().Packed(0);
  tBytes index;
  index.Packed(1)
      .Text("")
      .Text("")
      .Packed(1)
      .U16(map.listedFeature)
      .Packed(0, 0, map.listed.size());
  for (const tBytes& record : map.listed) {
    tBytes entry;
    entry.U16(map.listedFeature).U32(body.size());
    entry.resize(map.version < 4 ? 8 : map.version < 8 ? 6 : 39);
    index.Add(entry);
    body.Add(record);
  }
  return index;
}

}  // namespace

std::string tTestMap::Bytes() const {
  tBytes record, body;
  const auto table = [&](const tBytes& bytes) {
    record.U32(body.size(), bytes.size());
    body.Add(bytes);
  };
  tMercatorRect all = sections.at(0).place;
  for (const tTestSection& s : sections) {
    all = {std::min(all.y0, s.place.y0), std::min(all.x0, s.place.x0), std::max(all.y1, s.place.y1),
           std::max(all.x1, s.place.x1)};
  }
  std::vector<tBytes> localities, postalCodes, texts;
  tBytes placeTable;
  placeTable.Packed(places.size());
  for (const auto& place : places) {
    placeTable.Number(std::ssize(localities), 3).Number(std::ssize(localities), 3);
    localities.push_back(
        tBytes().Text(place[0]).Text(place[1]).Text(place[2]).Text(place[3]).U8(0, 0, 0));
    postalCodes.push_back(tBytes().Text(place[4]));
  }
  for (const std::string& text : strings) texts.push_back(tBytes().Text(text));

  record.Text(name).Text("").Text(versionText).Rect(all);
  table(tBytes().Packed(2).U16(320, 240).U8(1).U16(64, 640, 480).U8(1).U16(64));
  table(Definitions(*this));
  table(Symbols(*this));
  table(Sections(*this));
  record.U32(0, 0);
  table(Streets(*this, body));
  table(Categories(*this, body));
  table(tBytes().Table(localities));
  table(placeTable);
  table(tBytes().Table(postalCodes));
  if (version >= 3) table(tBytes().Table(texts)), table(tBytes().Packed(0));
  if (version >= 6) {
    // With a reserved section, which is too old to count, notices count from the base.
    record.U32(priority, 1, 0, body.size(), 0);
    body.Packed(notices.size());
    for (const auto& [rank, text] : notices) body.U16(rank).Text(text);
  }
  if (version >= 7) table(tides);

  tBytes file;
  file.U16(0xAA55, 5, version, 0).U32(record.size() + body.size(), 0, 0, record.size());
  int sum = 0;
  for (const unsigned char byte : file) sum += byte;
  file.U16(~sum);
  if (version >= 6) file.U16(0).U32(0, 0, 0, 0);
  return file.Add(record).Add(body);
}
