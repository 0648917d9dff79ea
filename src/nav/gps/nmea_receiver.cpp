#include "nav/gps/nmea_receiver.h"

#include <algorithm>
#include <iterator>
#include <ranges>
#include <span>
#include <utility>

#include "nav/gps/gps_clock.h"
#include "nav/gps/satellite_number.h"

namespace {

constexpr int kHoldMs = 6000;
constexpr std::size_t kMostSystems = 16;
constexpr std::size_t kMostSolutions = 8;

std::string_view LettersOf(std::string_view sentence) { return sentence.substr(1, 2); }

/** What counts where an RMC says nothing: a boat that lies still keeps its course. */
tRmc Before(const tRmc& last) {
  tRmc start;
  start.course = last.course;
  return start;
}

/** One that is heard on several bands counts with its strongest signal. */
void AddOnce(std::vector<tSatelliteInView>& all, const tSatelliteInView& satellite) {
  const auto known = std::ranges::find(all, satellite.prn, &tSatelliteInView::prn);
  if (known == all.end()) return all.push_back(satellite);
  const auto signal = std::max(known->signal, satellite.signal);
  if (known->elevation == 0 && known->azimuth == 0) *known = satellite;
  known->signal = signal;
}

}  // namespace

std::optional<tPositionReport> tNmeaReceiver::Hear(tSentenceKind kind, std::string_view sentence,
                                                   std::int64_t nowMs) {
  const std::int64_t untilMs = nowMs + kHoldMs;
  const auto letters = LettersOf(sentence);
  switch (kind) {
    case tSentenceKind::Gga: {
      const auto said = ReadSentence<tGga>(sentence);
      if (!turn.IsHis(said, gga ? &gga->said : nullptr, letters, nowMs)) break;
      gga = {said, untilMs};
      if (said.altitude) altitudeFt = *said.altitude * kFeetPerMetre;
      break;
    }
    case tSentenceKind::Gsa: {
      auto said = ReadSentence<tGsa>(sentence);
      if (!turn.IsHis(said, nowMs)) break;
      if (std::exchange(solutionsAreReported, false) || solutions.size() >= kMostSolutions) {
        solutions.clear();
      }
      for (auto& prn : said.used) prn = SatelliteNumber(prn, letters, said.system);
      solutions.push_back({said, untilMs});
      break;
    }
    case tSentenceKind::Gsv1:
    case tSentenceKind::Gsv2:
    case tSentenceKind::Gsv3:
    case tSentenceKind::Gsv4:
      HearOfSatellites(sentence, untilMs);
      break;
    case tSentenceKind::Mxe:
      mxe = {ReadSentence<tMxe>(sentence), untilMs};
      text = mxe->said.text.starts_with("Build:") ? mxe->said.text : "Unknown";
      break;
    case tSentenceKind::Rmc: {
      const auto said = ReadSentence<tRmc>(sentence, Before(rmc));
      if (!said.valid) {  // some tell first that they have no fix
        std::erase_if(solutions, [](auto& heard) { return heard.said.fixType == tGsa::kNoFix; });
      }
      if (!turn.IsHis(said, letters, nowMs)) break;
      const auto lastUtc = std::exchange(rmc, said).utc;
      tellsSeconds |= rmc.utc && rmc.utc->second != 0;
      Forget(nowMs);
      solutionsAreReported = true;
      tPositionReport report = Report();
      if (rmc.utc && rmc.utc != lastUtc) report.utc = *rmc.utc;
      turn.Keep(rmc, letters, report.fix.valid, nowMs);
      return report;
    }
    default:
      break;
  }
  return std::nullopt;
}

void tNmeaReceiver::HearOfSatellites(std::string_view sentence, std::int64_t untilMs) {
  const auto letters = LettersOf(sentence);
  auto message = ReadSentence<tGsv>(sentence);
  auto system = std::ranges::find_if(systems, [&](const tSystem& known) {
    return known.letters == letters && known.band == message.band;
  });
  if (system == systems.end()) {
    if (systems.size() >= kMostSystems) return;
    system = systems.insert(system, {std::string(letters), message.band, {}});
  }
  for (auto& satellite : message.satellites) {
    satellite.prn = SatelliteNumber(satellite.prn, letters);
  }
  system->messages.at(static_cast<std::size_t>(message.number - 1)) = {message, untilMs};
}

void tNmeaReceiver::Forget(std::int64_t nowMs) {
  const auto isOver = [nowMs](const auto& heard) { return heard.untilMs <= nowMs; };
  const auto forget = [&](auto& heard) {
    if (heard && isOver(*heard)) heard.reset();
  };
  forget(gga);
  forget(mxe);
  std::erase_if(solutions, isOver);
  for (tSystem& system : systems) std::ranges::for_each(system.messages, forget);
  std::erase_if(systems, [](const tSystem& system) {
    return std::ranges::none_of(system.messages, [](auto& message) { return message.has_value(); });
  });
}

tPositionReport tNmeaReceiver::Report() const {
  tPositionReport report;
  if (mxe) report.positionError = mxe->said.positionError.value_or(0);
  report.receiverText = text;

  tGpsFix& fix = report.fix;
  fix.receiverPresent = true;
  if (rmc.utc && tellsSeconds) fix.utc = ReceiverTime(*rmc.utc).value_or(0);
  fix.hasMotion = rmc.speedKnots.has_value();
  fix.speedKnots = rmc.speedKnots.value_or(0);
  fix.course = rmc.course;
  fix.altitudeFt = altitudeFt;
  auto position = rmc.position;
  if (gga) {
    if (!position) position = gga->said.position;
    fix.differential = IsCorrected(gga->said.quality);
    report.correctionAge = gga->said.correctionAge;
    report.referenceStation = gga->said.referenceStation;
  }
  if (position) fix.SetPosition(*position);

  int fixType = 0;
  for (const auto& solution : solutions) fixType = std::max(fixType, solution.said.fixType);
  // A cable may carry what a display makes up beside the words of a receiver, which counts.
  const bool isSimulated =
      rmc.mode.empty() ? gga && gga->said.quality == tGga::kSimulated : rmc.mode == "S";
  fix.valid = rmc.valid && position && fixType != tGsa::kNoFix && !isSimulated;
  fix.is3D = fix.valid && fixType == tGsa::kWithAltitude && gga && gga->said.altitude;

  report.satellites = Satellites(fix.differential);
  return report;
}

tSatelliteStatus tNmeaReceiver::Satellites(bool isDifferential) const {
  tSatelliteStatus status;
  if (gga) {
    status.dilution.hdop = gga->said.hdop;
    status.used = gga->said.satellites;
  }
  if (!solutions.empty()) {
    const tGsa& said = solutions.back().said;
    status.dilution = {.pdop = said.pdop, .hdop = said.hdop, .vdop = said.vdop};
  }

  const auto used = Used(isDifferential);
  const auto isUsed = [&](const tSatelliteInView& satellite) {
    return std::ranges::find(used, satellite.prn) != used.end();
  };
  auto shown = InView();
  status.count = std::min(static_cast<int>(shown.size()), kMostSatellites);
  if (shown.empty()) {
    // Nobody knows where they stand, but they are heard.
    for (const auto prn : used) shown.push_back({.prn = prn});
  }
  if (shown.size() > kMostSatellites) std::ranges::stable_partition(shown, isUsed);
  shown.resize(std::min<std::size_t>(shown.size(), kMostSatellites));
  for (std::size_t i = 0; i < shown.size(); ++i) {
    const tSatelliteInView& satellite = shown[i];
    const bool helps = isUsed(satellite);
    status.satellites[i] = {satellite.prn, satellite.azimuth, satellite.elevation};
    status.channels[i] = {.measured = helps || satellite.signal > 0,
                          .used = helps,
                          .differential = helps && isDifferential,
                          .prn = satellite.prn,
                          .signal = satellite.signal};
  }
  return status;
}

/** Of complete sets only: others would leave holes in the sky. Some receivers number a set through all
 *  bands. */
std::vector<tSatelliteInView> tNmeaReceiver::InView() const {
  std::vector<tSatelliteInView> all;
  for (const tSystem& system : systems) {
    const auto isHeard = [&](std::size_t index) {
      return std::ranges::any_of(systems, [&](const tSystem& band) {
        return band.letters == system.letters && band.messages[index];
      });
    };
    const auto first = std::ranges::find_if(system.messages, [](auto& heard) { return !!heard; });
    const auto total = std::min<std::size_t>((*first)->said.total, system.messages.size());
    if (!std::ranges::all_of(std::views::iota(std::size_t{0}, total), isHeard)) continue;
    for (const auto& message : std::span(system.messages).first(total)) {
      if (!message) continue;
      for (const auto& satellite : message->said.satellites) AddOnce(all, satellite);
    }
  }
  if (mxe && mxe->said.extraSatellite.prn > 0) AddOnce(all, mxe->said.extraSatellite);
  return all;
}

std::vector<std::int16_t> tNmeaReceiver::Used(bool isDifferential) const {
  std::vector<std::int16_t> used;
  for (const auto& solution : solutions) {
    std::ranges::copy_if(solution.said.used, std::back_inserter(used),
                         [](int prn) { return prn > 0; });
  }
  // The one whose corrections count.
  if (isDifferential && mxe) used.push_back(mxe->said.extraSatellite.prn);
  return used;
}
