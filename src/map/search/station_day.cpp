#include "map/search/station_day.h"

#include "core/date_time.h"
#include "map/chart/station_day.h"
#include "map/database/info_record.h"
#include "map/database/road_names.h"
#include "nav/gps/gps.h"
#include "tides/current_predictor.h"
#include "tides/tide_predictor.h"

namespace {

/** Many names are written in capitals; one that is not has those that belong there. */
tString TitleOf(const tString& name) {
  tString title = InOneLine(name), capitals = title;
  capitals.ToUpper();
  if (title == capitals) title.ToTitleCase();
  return title;
}

template <class tPayload, class tInfo>
tPayload Predict(const tSharedHandle& handle, tTideTime localTime, int samples, auto readPredictor,
                 auto predictOfChart) {
  const tInfo* station = InfoOf<tInfo>(handle);
  if (!station) return {};
  const tString name = TitleOf(station->name);
  if (!station->source) {
    const auto ofChart = predictOfChart(*station, localTime, samples);
    return {ofChart.day, ofChart.name.IsEmpty() ? name : ofChart.name};
  }
  const auto predictor = (*station->source.*readPredictor)(tDateTime(localTime).year);
  if (!predictor || localTime < 0) return {{}, name};
  const std::int32_t offset = GPS().OffsetAt(static_cast<std::int32_t>(localTime));
  return {predictor->PredictDay(localTime, offset, samples), name};
}

}  // namespace

tTidePayload PredictTideAtStation(const tSharedHandle& station, tTideTime localTime, int samples) {
  return Predict<tTidePayload, tTideStationInfo>(
      station, localTime, samples, &tAT5StationSource::ReadTidePredictor, PredictChartTideStation);
}

tCurrentPayload PredictCurrentAtStation(const tSharedHandle& station, tTideTime localTime,
                                        int samples) {
  return Predict<tCurrentPayload, tCurrentStationInfo>(station, localTime, samples,
                                                       &tAT5StationSource::ReadCurrentPredictor,
                                                       PredictChartCurrentStation);
}
