#include "make_chart/source/stations.h"

#include <cmath>

#include "make_chart/writer/bytes.h"

namespace chartmaker {
namespace {

constexpr const char* kConstituents[] = {"M2", "S2", "N2", "K1", "M4", "O1", "M6", "SA"};

class tStationData {
 public:
  explicit tStationData(const tAttributes& figures) : figures(figures) {
    bytes.U16(0).U16(figures.Number("zone").value_or(0));
  }

  bool Has(std::string_view name) const { return figures.contains(name); }

  tStationData& At(size_t offset) {
    while (bytes.Size() < offset) AddFloat(bytes, NAN);
    return *this;
  }

  tStationData& Add(std::string_view name, size_t count = 1, double otherwise = NAN) {
    std::vector<double> values = figures.List(name);
    values.resize(count, otherwise);
    for (double value : values) AddFloat(bytes, value);
    return *this;
  }

  /** The mean, then amplitude and phase of each constituent. */
  tStationData& Axis(const std::string& suffix = "") {
    Add("mean" + suffix, 1, 0);
    for (const char* name : kConstituents) Add(name + suffix, 2, 0);
    return *this;
  }

  tStationData& Counted(std::string_view name) {
    const size_t count = std::max<size_t>(figures.List(name).size(), 1);
    bytes.U8(count);
    return Add(name, count, 0);
  }

  tStationData& Seasons() { return Has("seasons") ? Add("seasons", 12) : *this; }

  void StreamRows() {
    const auto sets = figures.List("sets");
    const auto springs = figures.List("springs");
    const auto neaps = figures.List("neaps");
    for (int hour = 0; hour < 13; ++hour) {
      AddFloat(bytes.U8(0).U16(sets.at(hour)), springs.at(hour));
      AddFloat(bytes.U16(0), neaps.at(hour));
    }
  }

  tBytes bytes;

 private:
  const tAttributes& figures;
};

constexpr const char* kFourConstituents[] = {"gM2", "HM2", "gS2", "HS2", "gK1", "HK1",
                                             "gO1", "HO1", "F4",  "f4",  "F6",  "f6"};

struct tKind {
  std::string_view word;
  bool isCurrent;
  uint16_t method;
  void (*write)(tStationData&);
};

constexpr tKind kKinds[] = {
    {"tide", false, 0x00, [](tStationData& d) { d.At(32).Axis(); }},
    {"secondary-tide", false, 0x00, [](tStationData& d) { d.Add("high", 3).Add("low", 3); }},
    {"standard-port", false, 0x80,
     [](tStationData& d) {
       d.At(16).Add("levels", 4).Add("mean");
       for (const char* name : kFourConstituents) d.Add(name, 1, 0);
       d.Seasons();
     }},
    {"monthly-port", false, 0x90,
     [](tStationData& d) {
       d.At(16).Add("levels", 4).Counted("mean");
       for (const char* name : kFourConstituents) d.Counted(name);
       if (d.Has("seasons")) d.Counted("seasons");
     }},
    {"secondary-port", false, 0x80,
     [](tStationData& d) { d.At(16).Add("high", 4).Add("low", 4).Add("heights", 4).Seasons(); }},
    {"current", true, 0x00,
     [](tStationData& d) { d.At(20).Add("flood").At(36).Add("ebb").Axis(); }},
    {"rotary-current", true, 0x08,
     [](tStationData& d) { d.At(20).Add("flood").At(36).Add("ebb").Axis().Axis("'"); }},
    {"secondary-current", true, 0x00,
     [](tStationData& d) {
       d.Add("later", 4).Add("ratios", 2);
       if (d.Has("flood")) d.At(44).Add("flood").At(60).Add("ebb");
     }},
    {"stream-table", true, 0x20, [](tStationData& d) { d.At(8).StreamRows(); }},
};

struct tFlag {
  std::string_view word;
  uint16_t bits;
};
constexpr tFlag kFlags[] = {{"feet", 1}, {"squared", 2}, {"by-hour", 8}, {"along-flood", 12}};

}  // namespace

std::optional<tStation> StationOf(std::string_view word, const tAttributes& figures) {
  const auto kind = std::ranges::find(kKinds, word, &tKind::word);
  if (kind == std::end(kKinds)) return {};
  tStationData data(figures);
  kind->write(data);
  tStation station{figures.Text("name"), {}, kind->isCurrent, kind->method, figures.Text("of")};
  station.data = data.bytes.All();
  for (const tFlag& flag : kFlags) {
    if (figures.contains(flag.word)) station.method |= flag.bits;
  }
  return station;
}

tYearTable YearTable(std::vector<std::string> names) {
  if (names.empty()) names.assign(std::begin(kConstituents), std::end(kConstituents));
  tYearTable table;
  for (const std::string& name : names) {
    table.constituents.push_back(mapmaker::ConstituentOf(name));
  }
  return table;
}

}  // namespace chartmaker
