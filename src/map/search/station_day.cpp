#include "map/search/station_day.h"

#include <algorithm>
#include <iterator>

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

/** `predict` tells the day of `localTime` by a clock that is so many seconds ahead of UTC. When the user
 *  changes his in that night, each moment is told by the one that he has then. */
template <class tDay>
tDay ByTheUsersClock(tTideTime localTime, auto predict) {
  const auto midnight = static_cast<std::int32_t>(localTime - localTime % kSecondsPerDay);
  const std::int32_t before = GPS().OffsetAt(midnight);
  const std::int32_t after = GPS().OffsetAt(midnight + kSecondsPerDay);
  tDay day = predict(before);
  if (before == after) return day;

  const auto isTrueWith = [](std::int32_t offset, const auto& event) {
    return GPS().LocalAt(static_cast<std::int32_t>(event.time) - offset) == event.time;
  };
  const tDay later = predict(after);
  std::erase_if(day.events, [&](auto& event) { return !isTrueWith(before, event); });
  std::ranges::copy_if(later.events, std::back_inserter(day.events),
                       [&](auto& event) { return isTrueWith(after, event); });
  for (size_t i = 0; i < std::min(day.samples.size(), later.samples.size()); ++i) {
    if (!isTrueWith(before, day.samples[i])) day.samples[i] = later.samples[i];
  }
  return day;
}

template <class tPayload, class tInfo, class tDay>
tPayload Predict(const tSharedHandle& handle, tTideTime localTime, int samples, auto readPredictor,
                 tChartStationDay<tDay> (*predictOfChart)(const tChartObjectInfo&, tTideTime,
                                                          std::int32_t, int)) {
  const tInfo* station = InfoOf<tInfo>(handle);
  if (!station) return {};
  tString name = TitleOf(station->name);
  if (localTime < 0) return {{}, name};
  if (!station->source) {
    const tDay day = ByTheUsersClock<tDay>(localTime, [&](std::int32_t offset) {
      auto ofChart = predictOfChart(*station, localTime, offset, samples);
      if (!ofChart.name.IsEmpty()) name = ofChart.name;
      return ofChart.day;
    });
    return {day, name};
  }
  const auto predictor = (*station->source.*readPredictor)(tDateTime(localTime).year);
  if (!predictor) return {{}, name};
  return {ByTheUsersClock<tDay>(localTime,
                                [&](std::int32_t offset) {
                                  return predictor->PredictDay(localTime, offset, samples);
                                }),
          name};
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
