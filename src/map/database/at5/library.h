#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "map/database/at5/feature_definition.h"
#include "map/database/at5/search_records.h"
#include "map/database/at5/section.h"
#include "map/database/at5/tables.h"

/** The icon set that holds the symbols of all maps. */
constexpr int kAtlasIconSet = 7;

struct tAT5Header {
  int version = 0;
  /** It is a map, of a version that we know. */
  bool isMap = false;
  bool isChecksumRight = false;
  /** Its lengths add up to the size of the file. */
  bool isWhole = false;
  std::uint32_t recordLength = 0;

  /** Leaves the reader behind it. */
  static tAT5Header Read(tAT5Reader& in);
};

/** The objects of one kind, sorted by name. */
struct tAT5SearchCategory {
  static constexpr const char* kAll = "Search All";

  tString name, secondName;
  /** The definition of its objects; negative while it has none. */
  int feature = 0;
  int count = 0;
  std::int32_t position = 0;
};

/** What the maps that one scan opens have in common: those on cards take over symbols and definitions
 *  of the same name from the ones before. */
struct tAT5SharedTables {
  std::map<std::string, std::int16_t> icons;
  /** By name, and by whether their version is 3 or later. */
  std::map<std::pair<std::string, bool>, std::shared_ptr<const tAT5FeatureDefinition>> definitions;
};

/** An open map file: what its header and its small tables say, and where the large ones lie. Changes
 *  only in a rescan, so whoever holds the read lock may use all of it, with a reader of his own:
 *
 *      tAT5Reader in;
 *      library.OpenReader(in);
 *      if (library.streets.Seek(in, number)) name = ReadStreetName(in);
 */
class tAT5Library {
 public:
  enum tLayerFlag : std::uint8_t { kShown = 0x1, kExists = 0x2 };

  /** False when the map cannot be used. With a companion file, that is opened first, with
   *  `offsetsAsStored`; the map itself then only adds its lists, provided that it is the same. */
  bool Open(std::int32_t file, tAT5SharedTables& shared, bool keepIfSame = false,
            bool offsetsAsStored = false);
  /** False when the card is gone; the reader then gives nothing. */
  bool OpenReader(tAT5Reader& in) const;

  // ---- what it is
  std::int32_t fileId = -1;
  /** Of its last write, as in tFileInfo. */
  std::int32_t fileTime = 0;
  /** Its place in the catalogue: the "map" of other calls. */
  int index = 0;
  int version = 0;
  tString name, secondName, versionText;
  tMercatorRect place;
  /** Of two maps, the one with the higher comes first. */
  std::uint32_t priority = 0;
  bool isBuiltIn = false;
  bool isBackgroundMap = false, isSecondBackgroundMap = false;
  /** Makes older editions of all such maps obsolete. */
  bool isVersioned = false;
  /** Takes part in views even when the user has switched map data off. */
  bool hasReservedSection = false;
  /** Its roads have house numbers. */
  bool hasAddressData = false;

  // ---- what it shows
  std::vector<tAT5Section> sections;
  /** Null where the catalogue has taken one away. */
  std::vector<std::shared_ptr<const tAT5FeatureDefinition>> definitions;
  /** tLayerFlag for each definition, by the last scan of the layers. */
  std::vector<std::uint8_t> layerFlags;

  /** Null when there is none. */
  const tAT5FeatureDefinition* FindDefinition(int feature) const {
    return std::size_t(feature) < definitions.size() ? definitions[feature].get() : nullptr;
  }
  /** The same, but a number out of range counts as 0. */
  const tAT5FeatureDefinition* GetFeatureDefinition(int feature) const {
    return FindDefinition(std::size_t(feature) < definitions.size() ? feature : 0);
  }
  template <class T>
  const T* TemplateOf(int feature) const {
    const tAT5FeatureDefinition* definition = FindDefinition(feature);
    return definition ? definition->Template<T>() : nullptr;
  }
  bool HasLayerFlag(int feature, tLayerFlag flag) const {
    return std::size_t(feature) < layerFlags.size() && layerFlags[feature] & flag;
  }
  /** The icon of kAtlasIconSet for a symbol that a record of this definition names; 20000 for none. */
  int MapSymbolIndex(std::int32_t reference, int feature) const;

  // ---- its lists
  /** What the offsets of objects count from. */
  std::int32_t base = 0;
  std::vector<tAT5SearchCategory> categories;
  /** By street number, which begins at 1: word 0 is counted and leads nowhere. */
  tAT5OffsetTable streets;
  /** Without those that have no city. */
  tAT5OffsetTable localities;
  tAT5OffsetTable highways;
  /** Read through road_names.h. */
  tAT5OffsetTable strings;
  /** 0 without one. */
  std::int64_t tideSection = 0, noticeSection = 0;

  /** Bytes from one entry of a category to the next. */
  int RecordStride() const { return version < 4 ? 8 : version < 8 ? 6 : 39; }
  tAT5CategoryEntry ReadEntry(tAT5Reader& in, const tAT5SearchCategory& category, int i) const;
  /** Out of the object itself, where the list does not have it. */
  tString ReadCategoryName(tAT5Reader& in, const tAT5SearchCategory& category, int i) const;
  /** Empty for a number that is none. */
  tAT5Place ReadRoadPlace(tAT5Reader& in, int place) const;
  tString ComposeRoadName(tAT5Reader& in, int street) const;

  /** The feature that lies at an offset from the base; nothing when the definition is of another type
   *  or the record is damaged. T is a point, a road or an area. */
  template <class T>
  std::optional<T> ReadFeatureAt(tAT5Reader& in, int feature, std::uint32_t offset) const {
    const T* pattern = TemplateOf<T>(feature);
    if (!pattern) return std::nullopt;
    T record = *pattern;
    in.SeekTo(std::int64_t{base} + offset);
    ReadFeature(in, record);
    return in.IsGood() ? std::optional(std::move(record)) : std::nullopt;
  }
  /** Into a copy of its template, which may have read others before. */
  void ReadFeature(tAT5Reader& in, auto& record) const { ReadObject(in, record); }
  void ReadFeature(tAT5Reader& in, tAT5RoadFeature& road) const { road.ReadFeature(in, *this); }

 private:
  struct tDirectory;
  using tNewDefinitions = decltype(tAT5SharedTables::definitions);

  tDirectory ReadHeaderRecord(tAT5Reader& in, std::uint32_t length);
  void LoadSymbolBitmaps(tAT5Reader& in, int variant, tAT5SharedTables& shared);
  bool LoadFeatureDefs(tAT5Reader& in, int variant, const tAT5SharedTables& shared);
  bool LoadCategories(tAT5Reader& in);
  void LoadLists(tAT5Reader& in, const tDirectory& directory);

  std::shared_ptr<const tAT5SymbolMap> symbols;
  /** Those that it read itself, until it has proved sound. */
  tNewDefinitions toShare;
  tAT5OffsetTable allLocalities, postalCodes;
  std::int32_t placesPosition = 0;
  int placeCount = 0;
};
