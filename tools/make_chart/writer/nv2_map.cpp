#include "make_chart/writer/nv2_map.h"

#include <cmath>

#include "make_chart/shapes/areas.h"
#include "make_chart/shapes/lettering.h"
#include "make_chart/writer/nv2_attributes.h"
#include "make_chart/writer/nv2_edges.h"

namespace chartmaker {
namespace {

using chart::tGroup;
using tMasks = std::map<chart::tClass, tAttributeMask>;

constexpr int32_t kNoDepth = INT32_MAX;
constexpr size_t kSoundingsInARecord = 64;

/** The groups whose areas are painted, from the bottom up; outlines come over them. */
constexpr tGroup kPainted[] = {tGroup::Depths,     tGroup::Land,      tGroup::Regions,
                               tGroup::Vegetation, tGroup::Lakes,     tGroup::Waterways,
                               tGroup::BuiltUp,    tGroup::Landmarks, tGroup::Buildings,
                               tGroup::Harbour,    tGroup::Shoreline};
/** Groups of lines and points that nothing may hide, the most important last. */
constexpr tGroup kOnTop[] = {tGroup::Land,   tGroup::Shoreline, tGroup::Obstructions, tGroup::Rocks,
                             tGroup::Wrecks, tGroup::Aids,      tGroup::Annotations};

/** The areas, and where it says so the lines, that the look of their own group would belie. */
struct tOtherLook {
  std::string_view acronym;
  tGroup group;
  bool isForLines = false;
};
constexpr tOtherLook kOtherLooks[] = {
    // As solid paint they would hide the water that they lie over.
    {"LNDRGN", tGroup::Regions},
    {"HRBFAC", tGroup::Regions},
    {"BERTHS", tGroup::Regions},
    {"TUNNEL", tGroup::Regions},
    {"FRPARE", tGroup::Boundaries},
    {"LOCMAG", tGroup::Boundaries},
    // Water that would look like a wall, and the other way round.
    {"DOCARE", tGroup::Waterways},
    {"LOKBSN", tGroup::Waterways},
    {"DAMCON", tGroup::Shoreline, true},
    {"GATCON", tGroup::Shoreline, true},
    {"WATFAL", tGroup::Rocks, true},
    {"RAPIDS", tGroup::Rocks, true},
    // A grey hatching does not show on a grey town.
    {"BUISGL", tGroup::Buildings},
    {"SILTNK", tGroup::Buildings},
    {"LNDMRK", tGroup::Buildings},
    // Hatched, since white is deep water.
    {"UNSARE", tGroup::Landmarks}};

/** All that the features of a layer have in common, but for their attributes. */
struct tLayerKind {
  tShape shape;
  tGroup group;
  bool isDredged = false;
  /** It lies directly on the land, below its rivers and lakes. */
  bool isTown = false;
  int32_t leastDepth = 0, greatestDepth = 0;

  bool operator==(const tLayerKind&) const = default;

  /** The lowest is drawn first. */
  auto Order() const {
    int rank =
        static_cast<int>(std::ranges::find(kPainted, isTown ? tGroup::Land : group) - kPainted);
    if (shape != tShape::Area) {
      const auto onTop = std::ranges::find(kOnTop, group);
      rank = onTop == std::end(kOnTop) ? -1 : static_cast<int>(onTop - kOnTop);
      if (group == tGroup::Depths || group == tGroup::Soundings) rank = -2;
    }
    return std::tuple(-static_cast<int>(shape), rank, isDredged || isTown, -int64_t{leastDepth});
  }
};

tLayerKind KindOf(const tFeature& feature) {
  tLayerKind kind{feature.shape, feature.Group(), feature.kind == "DRGARE"};
  if (kind.shape == tShape::Point) return kind;
  for (const tOtherLook& look : kOtherLooks) {
    if (feature.kind == look.acronym && (kind.shape == tShape::Area || look.isForLines))
      kind.group = look.group;
  }
  if (kind.shape == tShape::Line) return kind;
  kind.isTown = feature.kind == "BUAARE" || feature.kind == "AIRARE";
  if (kind.group == tGroup::Depths) {
    const auto tenths = [&](std::string_view acronym) {
      const auto metres = feature.attributes.Number(acronym);
      return metres ? static_cast<int32_t>(TenthsOf(*metres)) : kNoDepth;
    };
    kind.leastDepth = tenths("DRVAL1");
    kind.greatestDepth = tenths("DRVAL2");
    // Other units leave a band without a bottom white, as deep water is, and a dredged channel has none.
    if (kind.greatestDepth == kNoDepth) kind.greatestDepth = std::max(kind.leastDepth, 1);
  }
  return kind;
}

struct tLayer {
  tLayerKind kind;
  tMasks masks = {};
  std::vector<tBoxed> items = {};
};

tBytes& AddClass(tBytes& bytes, chart::tClass objectClass) {
  return bytes.U8(static_cast<uint8_t>(objectClass));
}

/** `body(width)` writes its counts as wide as the record's length is going to be. */
tBytes CountedRecord(tRecordType type, uint16_t flags, auto body) {
  const size_t size = body(4).Size();
  const int width = size <= UINT8_MAX ? 1 : size <= UINT16_MAX ? 2 : 4;
  return Record(type, body(width), flags, width);
}

uint16_t DepthWord(double metres) {
  constexpr int kValues = 0x1000, kDries = 1 << 13;
  int64_t value = TenthsOf(metres);
  if (value < 0) return kDries | (std::max<int64_t>(value, -kValues) + kValues);
  int scale = 0;
  for (; value >= kValues && scale < 3; ++scale) value /= 10;
  return scale << 14 | std::min<int64_t>(value, kValues - 1);
}

std::string Placements(const tLabel& label) {
  constexpr int kAtHalfHeight = 3, kHidden = 1 << 4, kLargeFace = 1 << 9;
  tBytes bytes;
  for (auto spot = label.spots.rbegin(); spot != label.spots.rend(); ++spot) {
    const tPoint offset = *spot ? (*spot)->offsetPixels : tPoint{};
    bytes.U8(*spot ? kAtHalfHeight + (*spot)->end : kHidden).U16(label.isLarge ? kLargeFace : 0);
    bytes.U8(offset.x).U8(offset.y);
  }
  return {bytes.All().begin(), bytes.All().end()};
}

class tMapWriter {
 public:
  tMapWriter(tBytes& file, const tMap& map, tTextPool& texts)
      : file(file), texts(texts), map(map), raster(map) {
    for (const tFeature& feature : map.features) {
      if (feature.shape != tShape::Point) {
        AddOutline(feature);
        // Its hatching has no line round it.
        if (feature.kind == "UNSARE") AddOutline({feature.kind, tShape::Line, feature.paths});
        AddSymbolOf(feature);
      } else if (feature.Group() != tGroup::Aids && map.bounds.Contains(feature.Place())) {
        AddPoints({feature}, raster.HighestLevel(feature));
      }
    }
    const std::vector<tAid> aids = AidsOf(map);
    for (const tAid& aid : aids) AddPoints(aid.parts, raster.HighestLevel(aid.parts[0]));

    tLettering lettering = LetteringOf(map, raster, aids);
    for (int level = 0; level <= raster.TopLevel(); ++level) {
      AddSoundings(lettering.soundings[level], level);
    }
    for (const tLabel& label : lettering.labels) {
      const tAttributes attributes{{"OBJNAM", label.text}, {"dspcnt", Placements(label)}};
      AddPoints({{"annota", tShape::Point, {{label.place}}, attributes}}, label.spots.size() - 1);
    }
  }

  size_t Finish() {
    std::ranges::stable_sort(layers, {}, [](const tLayer& layer) { return layer.kind.Order(); });
    tBytes records;
    for (tLayer& layer : layers) records.Append(AppendFeatures(layer));
    const size_t firstLayer = file.Size();
    file.Append(records).Append(EndRecord());

    tBytes header;
    AddBounds(header.FillTo(4), raster.Bounds()).FillTo(24).U32(raster.Size()).U32(raster.Size());
    header.FillTo(36).U32(firstLayer).FillTo(52);
    const size_t position = file.Size();
    file.Append(Record(tRecordType::MapHeader, header));
    return position;
  }

 private:
  /** Features that store other attributes go into another layer, or the cursor would list what
   *  they lack. */
  tLayer& LayerFor(const tLayerKind& kind, const tMasks& masks) {
    const auto fits = [&](const tLayer& layer) {
      return layer.kind == kind && std::ranges::all_of(masks, [&](const auto& mask) {
               const auto there = layer.masks.find(mask.first);
               return there == layer.masks.end() || there->second == mask.second;
             });
    };
    const auto found = std::ranges::find_if(layers, fits);
    tLayer& layer = found == layers.end() ? layers.emplace_back(kind) : *found;
    layer.masks.insert(masks.begin(), masks.end());
    return layer;
  }

  void AddOutline(const tFeature& feature) {
    const tLayerKind kind = KindOf(feature);
    const bool isArea = kind.shape == tShape::Area;
    const bool isOutlined = feature.kind != "LNDRGN" && feature.kind != "SEAARE";
    tPaths paths = raster.ToUnits(feature);
    if (kind.group == tGroup::Depths || kind.group == tGroup::Land) paths = ReadyForCuts(paths);
    const tBox border{0, 0, raster.Size(), raster.Size()};
    const tAttributeMask mask = MaskOf(feature);
    const tBytes values = AttributeValues(feature, mask, texts);
    // The cursor would tell of it twice where its symbol stands. Magnified, the shape counts again.
    const int highest = std::max(SymbolLevel(feature) - 1, 0);
    for (const tEdges& edges :
         isArea ? AppendArea(file, paths, border, isOutlined) : AppendLines(file, paths)) {
      const auto body = [&](int width) {
        tBytes bytes;
        AddClass(AddUnitBox(bytes, edges.box), feature.Class()).U8(0).U8(highest);
        AddCount(bytes, values.Size(), width).Append(values);
        AddCount(bytes, edges.references.size(), width);
        for (const uint32_t reference : edges.references) bytes.U32(reference);
        return bytes;
      };
      const tBytes record = CountedRecord(isArea ? tRecordType::Area : tRecordType::Line, 0, body);
      LayerFor(kind, {{feature.Class(), mask}}).items.push_back({edges.box, record});
    }
  }

  /** From which level on a symbol stands in its middle; beyond its highest one when none does, as
   *  where the middle lies on another map. */
  int SymbolLevel(const tFeature& danger) const {
    const int lowest = raster.SymbolLevel(danger), none = raster.HighestLevel(danger) + 1;
    return lowest < none && map.bounds.Contains(Heart(danger.paths).first) ? lowest : none;
  }

  /** A danger that was surveyed with its outline must not shrink to a speck. */
  void AddSymbolOf(tFeature danger) {
    const int lowest = SymbolLevel(danger), highest = raster.HighestLevel(danger);
    if (lowest > highest) return;
    danger.paths = {{Heart(danger.paths).first}};
    danger.shape = tShape::Point;
    AddPoints({danger}, highest, lowest);
  }

  /** All at one place. */
  void AddPoints(const std::vector<tFeature>& features, int highestLevel, int lowestLevel = 0) {
    tMasks masks;
    for (const tFeature& feature : features) masks[feature.Class()] |= MaskOf(feature);
    tBoxed item;
    item.box.Add(features[0].Place());
    for (const tFeature& feature : features) {
      const tBytes values = AttributeValues(feature, masks[feature.Class()], texts);
      const uint16_t flags = &feature == &features.back() ? 0 : kMoreAtThisPlace;
      item.records.Append(CountedRecord(tRecordType::Point, flags, [&](int width) {
        tBytes bytes;
        AddClass(bytes, feature.Class()).U8(lowestLevel).U8(highestLevel);
        return AddPlace(AddCount(bytes, values.Size(), width).Append(values), feature.Place());
      }));
    }
    LayerFor(KindOf(features[0]), masks).items.push_back(item);
  }

  void AddSoundings(std::span<tSounding> soundings, int highestLevel) {
    if (soundings.empty()) return;
    tBox box;
    for (const tSounding& sounding : soundings) box.Add(sounding.place);
    if (soundings.size() > kSoundingsInARecord ||
        std::max(box.Width(), box.Height()) > UINT16_MAX) {
      const auto [first, second] =
          Halved(soundings, box, [](const tSounding& s) { return s.place; });
      AddSoundings(first, highestLevel);
      return AddSoundings(second, highestLevel);
    }
    std::ranges::stable_sort(soundings, {}, &tSounding::place);
    const tBytes record = CountedRecord(tRecordType::Soundings, 0, [&](int width) {
      tBytes bytes;
      AddPlace(bytes, {box.x0, box.y0}).U16(box.Width()).U16(box.Height());
      AddCount(AddClass(bytes, chart::tClass::Sounding).U8(0).U8(highestLevel), 0, width);
      for (const auto& [place, metres] : soundings) {
        bytes.U16(DepthWord(metres)).U16(place.x - box.x0).U16(place.y - box.y0);
      }
      return bytes;
    });
    LayerFor({tShape::Point, tGroup::Soundings}, {{chart::tClass::Sounding, 0}})
        .items.push_back({box, record});
  }

  /** Gives the layer's own record. */
  tBytes AppendFeatures(tLayer& layer) {
    const tLayerKind& kind = layer.kind;
    tBytes body;
    body.U8(4 * static_cast<int>(kind.group) + static_cast<int>(kind.shape));
    body.U16(0).U32(file.Size()).U32(0).U32(kind.leastDepth).U32(kind.greatestDepth);
    for (const auto& [objectClass, mask] : layer.masks) {
      AddClass(body, objectClass).U32(mask >> 32).U32(mask & UINT32_MAX);
    }
    AppendIndexed(file, layer.items, kind.shape == tShape::Point);
    file.Append(EndRecord());
    return Record(tRecordType::Layer, body);
  }

  tBytes& file;
  tTextPool& texts;
  const tMap& map;
  const tRaster raster;
  std::vector<tLayer> layers;
};

}  // namespace

size_t AppendMap(tBytes& file, const tMap& map, tTextPool& texts) {
  return tMapWriter(file, map, texts).Finish();
}

}  // namespace chartmaker
