#include "make_chart/shapes/dangers.h"

#include "make_chart/writer/bytes.h"

namespace chartmaker {
namespace {

/** The first that fits counts. */
constexpr tDanger kDangers[] = {{"WRECKS", "WRECK", tDanger::Dashed},
                                {"UWTROC", "ROCK", tDanger::Dashed},
                                {"OBSTRN", "OBSTRUCTION", tDanger::Dashed},
                                {"LNDARE", "ISLET", tDanger::Shore},
                                {"PILPNT", "PILE", tDanger::Solid},
                                {"MORFAC", "BOLLARD", tDanger::Solid, "CATMOR", 3},
                                {"MORFAC", "WALL", tDanger::Solid, "CATMOR", 4},
                                {"MORFAC", "PILE", tDanger::Solid, "CATMOR", 5},
                                {"MORFAC", "CHAIN", tDanger::Dashed, "CATMOR", 6},
                                {"MORFAC", "DOLPHIN", tDanger::Solid},
                                {"OFSPLF", "PLATFORM", tDanger::Solid},
                                {"OSPARE", "WIND FARM", tDanger::Dashed, "CATPRA", 9},
                                {"OSPARE", "PLATFORMS", tDanger::Dashed},
                                {"LNDMRK", "WIND TURBINE", tDanger::Solid, "CATLMK", 18},
                                {"LNDMRK", "WIND TURBINE", tDanger::Solid, "CATLMK", 19},
                                {"LNDMRK", "LANDMARK", tDanger::Solid},
                                {"FORSTC", "FORT", tDanger::Solid},
                                {"PYLONS", "PYLON", tDanger::Solid},
                                {"HULKES", "HULK", tDanger::Solid},
                                {"FSHFAC", "FISH STAKES", tDanger::Dashed},
                                {"MARCUL", "MARINE FARM", tDanger::Dashed},
                                {"LOGPON", "LOG BOOM", tDanger::Dashed},
                                {"OILBAR", "OIL BARRIER", tDanger::Dashed},
                                {"GRIDRN", "GRIDIRON", tDanger::Dashed},
                                {"GATCON", "GATE", tDanger::Solid},
                                {"CBLOHD", "CABLE", tDanger::Dashed},
                                {"PIPOHD", "PIPE", tDanger::Dashed},
                                {"CONVYR", "CONVEYOR", tDanger::Dashed},
                                {"BRIDGE", "BRIDGE", tDanger::Shore},
                                {"SLCONS", "SHORE WORKS", tDanger::Shore},
                                {"DAMCON", "DAM", tDanger::Shore},
                                {"CAUSWY", "CAUSEWAY", tDanger::Shore},
                                {"PONTON", "PONTOON", tDanger::Shore},
                                {"FLODOC", "FLOATING DOCK", tDanger::Shore}};

/** The least of what there is. */
std::optional<double> Clearance(const tAttributes& attributes) {
  std::optional<double> least;
  for (const std::string_view acronym : {"VERCLR", "VERCSA", "VERCCL"}) {
    const auto metres = attributes.Number(acronym);
    if (metres) least = std::min(*metres, least.value_or(*metres));
  }
  return least;
}

}  // namespace

std::string tDanger::LegacyText(const tFeature& feature) const {
  const std::string text = "! " + std::string(word);
  const auto clearance = Clearance(feature.attributes), depth = feature.attributes.Number("VALSOU");
  if (clearance) return text + ", CLEARANCE " + MetresText(*clearance) + "m";
  if (depth && *depth >= 0) return text + ", DEPTH " + MetresText(*depth) + "m";
  return edge == Shore && feature.shape != tShape::Point ? "" : text;
}

const tDanger* DangerOf(const tFeature& feature) {
  const auto fits = [&](const tDanger& danger) {
    return danger.kind == feature.kind &&
           (danger.value == 0 || feature.attributes.Number(danger.acronym) == danger.value);
  };
  const auto found = std::ranges::find_if(kDangers, fits);
  return found == std::end(kDangers) ? nullptr : found;
}

}  // namespace chartmaker
