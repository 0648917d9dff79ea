#include "map/database/at5/library.h"

#include <array>
#include <ranges>
#include <tuple>

#include "core/checksum.h"
#include "core/kernel_lock.h"
#include "graphics/graphics.h"
#include "graphics/icon_set.h"
#include "storage/volume_type.h"

namespace {

constexpr int kPlaceRecord = 6;

/** The top bit of a name's last letter is no part of it. */
std::string SharedName(std::string name) {
  if (!name.empty()) name.back() &= 0x7F;
  return name;
}

}  // namespace

tAT5Header tAT5Header::Read(tAT5Reader& in) {
  constexpr int kMagic = 0xAA55, kMapKind = 5, kOldest = 2, kNewest = 10;
  std::array<std::uint8_t, 24> summed = {};
  in.SeekTo(0);
  in.ReadBytes(summed);
  in.SeekTo(0);

  tAT5Header header;
  const int magic = in.UInt16(), kind = in.UInt16();
  header.version = in.UInt16();
  in.UInt16();
  const std::int64_t dataLength = in.UInt32(), trailerLength = in.UInt32();
  in.UInt32();
  header.recordLength = in.UInt32();
  const std::uint16_t checksum = in.UInt16();
  if (header.version >= 6) in.Skip(18);

  header.isMap = in.IsGood() && magic == kMagic && kind == kMapKind && header.version >= kOldest &&
                 header.version <= kNewest;
  header.isChecksumRight = header.version < 4 || checksum == std::uint16_t(~ByteSum16(summed));
  header.isWhole = in.Position() + dataLength + trailerLength == in.Size();
  return header;
}

/** Where the tables lie. */
struct tAT5Library::tDirectory {
  struct tTable {
    std::int64_t position = 0;
    std::uint32_t size = 0;
    /** A table with nothing in it still has its count. */
    bool IsFilled() const { return size > 1; }
  };
  tTable variants, definitions, symbols, sections, streets, categories, localities, places,
      postalCodes, strings, highways;
};

tAT5Library::tDirectory tAT5Library::ReadHeaderRecord(tAT5Reader& in, std::uint32_t length) {
  base = in.Position() + in.Checked(length, 1);
  name = in.Text();
  secondName = in.Text();
  versionText = in.Text();
  place = in.Rect();

  const auto next = [&] {
    return tDirectory::tTable{std::int64_t{base} + in.UInt32(), in.UInt32()};
  };
  tDirectory tables;
  tables.variants = next();
  tables.definitions = next();
  tables.symbols = next();
  tables.sections = next();
  next();
  tables.streets = next();
  tables.categories = next();
  tables.localities = next();
  tables.places = next();
  tables.postalCodes = next();
  if (version >= 3) tables.strings = next(), tables.highways = next();

  priority = isBuiltIn ? 100 : 1000;
  hasReservedSection = false;
  noticeSection = tideSection = 0;
  if (version >= 6) {
    constexpr std::uint32_t kOldestReservedFormat = 200;
    priority = in.UInt32();
    const bool isReserved = in.UInt32() != 0;
    hasReservedSection = in.UInt32() >= kOldestReservedFormat && isReserved;
    noticeSection = in.UInt32();
    if (isReserved && noticeSection != 0) noticeSection += base;
    in.UInt32();
  }
  if (version >= 7) tideSection = in.UInt32();
  if (tideSection != 0) tideSection += base;
  return tables;
}

bool tAT5Library::Open(std::int32_t file, tAT5SharedTables& shared, bool keepIfSame,
                       bool offsetsAsStored) {
  const auto identity = [&] { return std::tuple(name, secondName, versionText); };
  const auto before = identity();
  const auto failed = [&] {
    definitions.clear();
    return false;
  };
  fileId = file;
  tAT5Reader in;
  in.Open(file);
  const tAT5Header header = tAT5Header::Read(in);
  if (!header.isMap || !header.isChecksumRight) return failed();
  in.version = version = header.version;
  isBuiltIn = in.GetVolumeType() == VolumeTypeBackgroundMap;
  const tDirectory tables = ReadHeaderRecord(in, header.recordLength);
  if (!in.IsGood()) return failed();
  isBackgroundMap = isBuiltIn && name == "BakRom1";
  isSecondBackgroundMap = isBuiltIn && name == "256ZUVuviradeveVud";

  if (!keepIfSame || definitions.empty() || identity() != before) {
    in.SeekTo(tables.variants.position);
    const int variant = SelectDisplayVariant(in);
    if (variant < 0) return failed();
    in.SeekTo(tables.symbols.position);
    LoadSymbolBitmaps(in, variant, shared);
    in.SeekTo(tables.definitions.position);
    if (!LoadFeatureDefs(in, variant, shared)) return failed();
    in.SeekTo(tables.sections.position);
    sections = ReadSections(in, variant, offsetsAsStored);
    isVersioned = std::ranges::any_of(sections, [](const tAT5Section& section) {
      return section.flags & tAT5Section::kVersioned;
    });
  }
  in.SeekTo(tables.categories.position);
  if (!LoadCategories(in)) return failed();
  LoadLists(in, tables);
  if (in.IsClosed()) return failed();
  shared.definitions.merge(std::exchange(toShare, {}));
  return true;
}

bool tAT5Library::OpenReader(tAT5Reader& in) const {
  in.version = version;
  return in.Open(fileId);
}

void tAT5Library::LoadSymbolBitmaps(tAT5Reader& in, int variant, tAT5SharedTables& shared) {
  const auto iconOf = [&](const tAT5TableEntry& entry) -> int {
    if (entry.name == "FILL_TESTS") return tIconSet::kNoIcon;
    if (shared.icons.contains(entry.name)) return shared.icons[entry.name];
    const int icon = static_cast<int>(shared.icons.size());
    if (!entry.position || icon >= tIconSet::kFirstAlias) return tIconSet::kNoIcon;
    in.SeekTo(*entry.position);
    const std::optional<tAT5Symbol> symbol = ReadPatternBitmap(in);
    if (!symbol || !tGraphics::SetIcon(kAtlasIconSet, icon, symbol->bitmap, symbol->hotSpot)) {
      return tIconSet::kNoIcon;
    }
    return shared.icons[entry.name] = static_cast<std::int16_t>(icon);
  };
  tAT5SymbolMap icons;
  for (const tAT5TableEntry& entry : ReadTableEntryList(in, variant)) {
    KernelSafePoint();
    icons.push_back(static_cast<std::int16_t>(iconOf(entry)));
  }
  symbols = std::make_shared<const tAT5SymbolMap>(std::move(icons));
}

bool tAT5Library::LoadFeatureDefs(tAT5Reader& in, int variant, const tAT5SharedTables& shared) {
  definitions.clear();
  toShare.clear();
  hasAddressData = false;
  std::int64_t bytesRead = 0;
  for (const tAT5TableEntry& entry : ReadTableEntryList(in, variant)) {
    KernelSafePoint();
    if (!entry.position) return false;
    in.SeekTo(*entry.position);
    tAT5FeatureDefinition own = ReadFeatureDefinition(in);
    bytesRead += in.Position() - *entry.position;
    if (!in.IsGood() || bytesRead > in.Size()) return false;
    if (const auto* road = own.Template<tAT5RoadFeature>()) {
      if (road->Has(tAT5RoadFeature::kLinks) && version < 6) return false;
      hasAddressData = hasAddressData || road->vertices.Has(tAT5VertexBlock::kAddresses);
    }

    const std::pair key(SharedName(entry.name), version >= 3);
    const bool isShared = !isBuiltIn && own.type != tAT5FeatureType::Tile;
    if (isShared && shared.definitions.contains(key)) {
      definitions.push_back(shared.definitions.at(key));
      continue;
    }
    own.symbols = symbols;
    definitions.push_back(std::make_shared<const tAT5FeatureDefinition>(std::move(own)));
    if (isShared) toShare.emplace(key, definitions.back());
  }
  return !definitions.empty();
}

bool tAT5Library::LoadCategories(tAT5Reader& in) {
  constexpr int kMost = 1000;
  const std::int32_t count = in.Packed();
  categories.assign(count < 0 || count > kMost ? 0 : count, {});
  for (tAT5SearchCategory& category : categories) {
    category.name = in.Text();
    category.secondName = in.Text();
    const int features = in.Count(2);
    if (features > kMost) return false;
    if (features > 0) category.feature = in.Int16(), in.Skip(2 * (features - 1));
    category.position = in.Packed();
    in.Packed();
  }
  if (!in.IsGood()) return false;

  const std::int64_t lists = in.Position();
  for (tAT5SearchCategory& category : categories) {
    KernelSafePoint();
    if (category.name != tAT5SearchCategory::kAll) {
      const tAT5FeatureDefinition* definition = GetFeatureDefinition(category.feature);
      if (!definition) return false;
      category.name = definition->category;
      category.secondName = definition->subcategory;
    }
    in.SeekTo(lists + category.position);
    category.count = in.Count(RecordStride());
    category.position = in.Position();
  }
  return true;
}

void tAT5Library::LoadLists(tAT5Reader& in, const tDirectory& tables) {
  const auto read = [&](const tDirectory::tTable& table) {
    in.SeekTo(table.position);
    return tAT5OffsetTable::Read(in);
  };
  streets = read(tables.streets);
  streets.pool = base;
  allLocalities = read(tables.localities);
  postalCodes = read(tables.postalCodes);
  strings = tables.strings.IsFilled() ? read(tables.strings) : tAT5OffsetTable();
  highways = tables.highways.IsFilled() ? read(tables.highways) : tAT5OffsetTable();
  in.SeekTo(tables.places.position);
  placeCount = in.Count(kPlaceRecord);
  placesPosition = in.Position();

  localities = streets.count > 0 ? allLocalities : tAT5OffsetTable();
  const auto all = std::views::iota(0, localities.count);
  const auto hasNoCity = [&](int i) { return allLocalities.TextAt(in, i).IsEmpty(); };
  const int nameless = int(std::ranges::partition_point(all, hasNoCity) - all.begin());
  localities.position += nameless * int(sizeof(std::uint32_t));
  localities.count -= nameless;
}

int tAT5Library::MapSymbolIndex(std::int32_t reference, int feature) const {
  constexpr std::uint16_t kNone = 0xFFFF;
  const auto symbol = static_cast<std::uint16_t>(reference);
  const tAT5FeatureDefinition* definition = FindDefinition(feature);
  if (symbol == kNone || !definition) return tIconSet::kNoIcon;
  const tAT5SymbolMap& icons = symbol & tAT5Record::kOwnSymbol ? *symbols : *definition->symbols;
  const std::size_t i = symbol & ~tAT5Record::kOwnSymbol;
  return i < icons.size() ? icons[i] : tIconSet::kNoIcon;
}

tAT5CategoryEntry tAT5Library::ReadEntry(tAT5Reader& in, const tAT5SearchCategory& category,
                                         int i) const {
  in.SeekTo(category.position + std::int64_t{i} * RecordStride());
  return ReadCategoryEntry(in);
}

tString tAT5Library::ReadCategoryName(tAT5Reader& in, const tAT5SearchCategory& category,
                                      int i) const {
  constexpr int kLongestListed = 31;
  const tAT5CategoryEntry entry = ReadEntry(in, category, i);
  if (!entry.name.IsEmpty() && entry.name.Length() <= kLongestListed) return entry.name;
  if (const auto point = ReadFeatureAt<tAT5PointFeature>(in, entry.feature, entry.offset)) {
    return BuildPointName(*point, index, false);
  }
  const auto area = ReadFeatureAt<tAT5AreaFeature>(in, entry.feature, entry.offset);
  return area ? area->name : tString();
}

tAT5Place tAT5Library::ReadRoadPlace(tAT5Reader& in, int number) const {
  if (number < 0 || number >= placeCount) return {};
  in.SeekTo(placesPosition + std::int64_t{number} * kPlaceRecord);
  const int locality = in.UInt24(), postalCode = in.UInt24();
  tAT5Place place{allLocalities.Seek(in, locality) ? ReadIndexRecord(in) : tAT5Locality(),
                  postalCodes.TextAt(in, postalCode)};
  // Maps of the United States drop the zeros that a code begins with.
  constexpr int kDigits = 5;
  const int length = place.postalCode.Length();
  if (length > 0 && length < kDigits && place.country == "USA") {
    place.postalCode.PadLeft(kDigits, '0');
  }
  return place;
}

tString tAT5Library::ComposeRoadName(tAT5Reader& in, int street) const {
  return street > 0 && streets.Seek(in, street) ? ReadStreetName(in).Composed() : tString();
}
