#include "map/database/station_state.h"

#include "core/date_time.h"
#include "nav/gps/gps.h"
#include "tides/current_predictor.h"
#include "tides/tide_predictor.h"

std::optional<tAT5StationSource> StationOf(const tAT5Library& library,
                                           const tAT5PointFeature& point) {
  if (!point.Has(point.kTideStation | point.kCurrentStation)) return std::nullopt;
  return tAT5StationSource{
      library.fileId, library.tideSection,
      point.Has(point.kTideStation) ? point.tideStation : point.currentStation};
}

tTideGauge GaugeOf(const tTideState& state) {
  const auto metres = [](const tTideEvent& event) {
    return event.type == tTideEvent::None ? std::nullopt : std::optional(event.metres);
  };
  return {metres(state.now), metres(state.high), metres(state.low),
          state.now.type == tTideEvent::Falling};
}

std::optional<tTideGauge> TideNowAt(const tAT5StationSource& station) {
  const std::int32_t now = GPS().Utc();
  const auto predictor = station.ReadTidePredictor(tDateTime(now).year);
  const auto state = predictor ? predictor->GetTideAt(now) : std::nullopt;
  return state ? std::optional(GaugeOf(*state)) : std::nullopt;
}

std::optional<tCurrentArrow> CurrentNowAt(const tAT5StationSource& station) {
  const std::int32_t now = GPS().Utc();
  const auto predictor = station.ReadCurrentPredictor(tDateTime(now).year);
  const auto current = predictor ? predictor->GetCurrentAt(now) : std::nullopt;
  return current ? std::optional(tCurrentArrow{current->knots, current->degrees}) : std::nullopt;
}
