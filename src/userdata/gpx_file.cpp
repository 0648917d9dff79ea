#include "userdata/gpx_file.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <map>
#include <optional>
#include <tuple>
#include <utility>

#include "core/date_time.h"
#include "core/geo/lat_lon.h"
#include "core/lengths.h"
#include "core/text/code_pages.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "core/text/utf8.h"
#include "userdata/route_list.h"
#include "userdata/trail_list.h"
#include "userdata/user_symbols.h"
#include "userdata/waypoint_list.h"

namespace {

/** Also with a comma, as programs write it that follow the habits of their country. */
std::optional<double> NumberOf(std::string_view text) {
  text.remove_prefix(std::min(text.size(), text.find_first_not_of(" \t+")));
  text = text.substr(0, text.find_last_not_of(" \t") + 1);
  std::string digits(text);
  std::ranges::replace(digits, ',', '.');
  const char* const last = digits.data() + digits.size();
  double number = 0;
  const auto [end, error] = std::from_chars(digits.data(), last, number);
  if (error != std::errc() || end != last || !std::isfinite(number)) return std::nullopt;
  return number;
}

/** "2008-06-15T12:30:00Z", perhaps with parts of seconds, or with hours and minutes east of
 * Greenwich instead of the Z; 0 when it is no time. */
std::int32_t SecondsOf(std::string_view text) {
  tDateTime moment;
  int used = 0;
  const std::string line(text);
  if (std::sscanf(line.c_str(), "%4d-%2d-%2dT%2d:%2d:%2d%n", &moment.year, &moment.month,
                  &moment.day, &moment.hour, &moment.minute, &moment.second, &used) != 6 ||
      moment.year < 2000 || moment.year > 2067 || moment.month < 1 || moment.month > 12 ||
      moment.day < 1 || moment.day > DaysInMonth(moment.month, moment.year)) {
    return 0;
  }
  const std::string zone = line.substr(std::min(line.size(), line.find_first_of("+-", used)));
  char sign = '+';
  int hours = 0, minutes = 0;
  std::sscanf(zone.c_str(), "%c%2d:%2d", &sign, &hours, &minutes);
  const int east = (hours * 60 + minutes) * 60;
  return std::max(0, moment.ToSeconds() - (sign == '-' ? -east : east));
}

/** As it will be stored, so that the store knows it again when the file comes once more. Blanks
 *  alone are no name. */
tString TextOf(std::string_view bytes) {
  if (bytes.find_first_not_of(' ') == bytes.npos) return {};
  constexpr std::size_t kMostStoredBytes = 1024;
  // What older PC programs mean by the bytes from 0x80 on, which are no letters anywhere else.
  static const std::u32string_view letters = UpperHalfOf("windows-1252");
  std::string utf8;
  while (!bytes.empty()) {
    const char32_t c = TakeCodePoint(bytes);
    AppendCodePoint(utf8, c >= 0x80 && c < 0xA0 ? letters[c - 0x80] : c);
  }
  const std::string stored = tString(utf8).ToMarkupText().substr(0, kMostStoredBytes);
  return tString::FromMarkupText(stored);
}

/** "windows-1251" of a document that begins with <?xml version="1.0" encoding="windows-1251"?>. */
std::string_view EncodingIn(std::string_view document) {
  constexpr std::string_view kKey = "encoding=", kQuotes = "\"'";
  const std::string_view line = document.substr(0, document.find('>'));
  const std::size_t key = line.find(kKey);
  if (key == line.npos) return {};
  const std::string_view value = line.substr(std::min(key + kKey.size() + 1, line.size()));
  return value.substr(0, value.find_first_of(kQuotes));
}

/** The same document in UTF-8, where its first line names another code page. */
tXmlReader::tRead InUtf8(tXmlReader::tRead read) {
  constexpr std::size_t kFirstLine = 256;
  std::string begin(kFirstLine, 0);
  const int got = read({reinterpret_cast<std::uint8_t*>(begin.data()), begin.size()});
  begin.resize(static_cast<std::size_t>(std::max(got, 0)));
  const std::u32string_view letters = UpperHalfOf(EncodingIn(begin));

  auto readAll = [begin, read = std::move(read)](std::span<std::uint8_t> bytes) mutable {
    if (begin.empty()) return read(bytes);
    const std::size_t count = begin.copy(reinterpret_cast<char*>(bytes.data()), bytes.size());
    begin.erase(0, count);
    return static_cast<int>(count);
  };
  if (letters.empty()) return readAll;
  return [letters, readAll](std::span<std::uint8_t> bytes) mutable {
    constexpr std::size_t kLongestLetter = 3;
    const int count = readAll(bytes.first(bytes.size() / kLongestLetter));
    const std::string_view text(reinterpret_cast<const char*>(bytes.data()),
                                static_cast<std::size_t>(std::max(count, 0)));
    const std::string utf8 = Utf8FromCodePage(text, letters);
    std::ranges::copy(utf8, bytes.begin());
    return static_cast<int>(utf8.size());
  };
}

tString Numbered(const tString& name, std::size_t number) {
  return name + " " + IntText(static_cast<int>(number));
}

bool IsHeight(std::optional<double> metres) {
  constexpr double kHighest = 20000;
  return metres && std::abs(*metres) <= kHighest;
}

/** Gathers what the document tells. */
class tGpxImport {
 public:
  tUserData data;
  tUserDataCount leftOut;
  bool isKnownFormat = false;

  std::vector<tXmlElement> Table() {
    const auto beginFile = [this](auto) { isKnownFormat = true; };
    const auto begin = [this](auto) { point = {}; };
    const auto endWaypoint = [this] { EndWaypoint(); };
    const std::vector<tXmlElement> place = {{"lat", [this](auto t) { point.lat = NumberOf(t); }},
                                            {"lon", [this](auto t) { point.lon = NumberOf(t); }}};
    std::vector<tXmlElement> details = {
        {"name", [this](auto t) { point.waypoint.name = TextOf(t); }},
        {"cmt", [this](auto t) { point.waypoint.comment = TextOf(t); }},
        {"desc", [this](auto t) { point.description = TextOf(t); }},
        {"sym", [this](auto t) { SetSymbol(t); }},
        {"time", [this](auto t) { point.waypoint.time = SecondsOf(t); }},
        {"ele", [this](auto t) { SetAltitude(NumberOf(t)); }},
        {"extensions",
         {},
         {{"WaypointExtension", {}, {{"Depth", [this](auto t) { SetDepth(NumberOf(t)); }}}}}}};
    details.insert(details.end(), place.begin(), place.end());

    return {{"gpx",
             beginFile,
             {{"wpt", begin, details, endWaypoint},
              {"rte",
               [this](auto) { BeginRoute(); },
               {{"name", [this](auto t) { route.name = TextOf(t); }},
                {"rtept", begin, details, [this] { EndRoutePoint(); }}},
               [this] { EndRoute(); }},
              {"trk",
               [this](auto) { track = {}; },
               {{"name", [this](auto t) { track.name = TextOf(t); }},
                {"trkseg",
                 [this](auto) { track.connected = false; },
                 {{"trkpt", begin, place, [this] { EndTrailPoint(); }}}}},
               [this] { EndTrail(); }}}},
            {"loc",
             beginFile,
             {{"waypoint", begin, {details.front(), {"coord", {}, place}}, endWaypoint}}}};
  }

 private:
  struct tPoint {
    std::optional<double> lat, lon;  // degrees
    tString description;
    tWaypoint waypoint;
  };

  void SetSymbol(std::string_view name) {
    const int code = SymbolCodeFromName(name);
    if (code != kNoUserSymbol) point.waypoint.symbol = static_cast<std::uint16_t>(code);
  }
  void SetAltitude(std::optional<double> metres) {
    if (!IsHeight(metres)) return;
    point.waypoint.altitude = static_cast<std::int32_t>(std::lround(*metres * kFeetPerMetre));
  }
  void SetDepth(std::optional<double> metres) {
    if (IsHeight(metres)) point.waypoint.depth = static_cast<float>(*metres * kFeetPerMetre);
  }

  /** Programs that plan a way over the date line count on to 181 degrees. */
  std::optional<tMercatorPoint> Position() const {
    const bool isPlace =
        point.lat && point.lon && std::abs(*point.lat) <= 90 && std::abs(*point.lon) <= 360;
    if (!isPlace) return std::nullopt;
    tLatLon place = tLatLon::Degrees(*point.lat, *point.lon);
    place.NormaliseLongitude();
    return tMercatorPoint(place);
  }

  /** The point as a waypoint of the data; kNoItem when it is none or there is no room. */
  int TakeWaypoint(tWaypointKind kind) {
    const auto position = Position();
    if (!position || data.waypoints.size() >= tWaypointList::kLimit) return kNoItem;
    tWaypoint& waypoint = point.waypoint;
    waypoint.position = *position;
    waypoint.kind = kind;
    if (waypoint.comment.IsEmpty()) waypoint.comment = point.description;
    const int index = static_cast<int>(data.waypoints.size());
    if (waypoint.name.IsEmpty() && kind == tWaypointKind::User) {
      waypoint.name = PaddedIntText(index + 1, 3);
    }
    data.waypoints.push_back(waypoint);
    known[{position->y, position->x, waypoint.name.ToUtf8()}] = index;
    return index;
  }

  void EndWaypoint() {
    if (TakeWaypoint(tWaypointKind::User) == kNoItem) ++leftOut.waypoints;
  }

  /** Most programs write the waypoints of a route twice: as such, and in the route. */
  void EndRoutePoint() {
    int index = kNoItem;
    tWaypoint& waypoint = point.waypoint;
    if (waypoint.name.IsEmpty()) {  // as the unit names and draws its own
      waypoint.name = "(" + IntText(static_cast<int>(route.points.size()) + 1) + ")";
      if (waypoint.symbol == tWaypoint::kDefaultSymbol) waypoint.symbol = kRoutePointSymbol;
    }
    if (const auto position = Position()) {
      const auto same = known.find({position->y, position->x, waypoint.name.ToUtf8()});
      index = same != known.end() ? same->second : TakeWaypoint(tWaypointKind::RoutePoint);
    }
    route.points.push_back(index);
  }

  void BeginRoute() {
    route = {};
    waypointsBeforeRoute = data.waypoints.size();
  }

  /** A long one goes on in further routes, each from the last point of the one before. */
  void EndRoute() {
    constexpr std::size_t kLegs = tRouteList::kPointLimit - 1;
    const std::size_t count = route.points.size();
    const std::size_t parts = count < 2 ? 1 : (count - 2) / kLegs + 1;
    const bool isWhole = std::ranges::find(route.points, kNoItem) == route.points.end();
    if (!isWhole || data.routes.size() + parts > tRouteList::kLimit) return RefuseRoute();

    if (route.name.IsEmpty()) route.name = Numbered(Tr("Route"), data.routes.size() + 1);
    for (std::size_t i = 0; i < parts; ++i) {
      tUserData::tRoute& part = data.routes.emplace_back(route);
      if (i > 0) part.name = Numbered(route.name, i + 1);
      part.points.assign(route.points.begin() + i * kLegs,
                         route.points.begin() + std::min(count, (i + 1) * kLegs + 1));
    }
  }

  /** Its points make room for those of the next. */
  void RefuseRoute() {
    ++leftOut.routes;
    data.waypoints.resize(waypointsBeforeRoute);
    std::erase_if(known, [&](auto& entry) { return entry.second >= std::ssize(data.waypoints); });
  }

  void EndTrailPoint() {
    const auto position = Position();
    if (position) {
      if (track.parts.empty() || track.parts.back().Count() == tTrailList::kPointLimit) {
        track.parts.emplace_back();
      }
      const bool hasRoom = data.trails.size() + track.parts.size() <= tTrailList::kLimit;
      if (hasRoom) track.parts.back().Append(*position, track.connected);
    }
    track.connected = position.has_value();
  }

  void EndTrail() {
    if (track.name.IsEmpty()) track.name = Numbered(Tr("Trail"), data.trails.size() + 1);
    int number = 0;
    for (tTrailPoints& part : track.parts) {
      if (data.trails.size() == tTrailList::kLimit) {
        ++leftOut.trails;
        return;
      }
      tUserData::tTrail& trail = data.trails.emplace_back();
      trail.name = ++number > 1 ? Numbered(track.name, number) : track.name;
      trail.maxPoints = tTrailList::kPointLimit;
      trail.track = std::move(part);
    }
  }

  struct tTrack {
    tString name;
    std::vector<tTrailPoints> parts;  // each as long as a trail can be
    bool connected = false;           // the next point to the one before
  };

  tPoint point;
  tUserData::tRoute route;
  std::size_t waypointsBeforeRoute = 0;
  tTrack track;
  std::map<std::tuple<int, int, std::string>, int> known;  // waypoints by place and name
};

}  // namespace

tLoadResult ReadGpxFile(tXmlReader::tRead read, std::int64_t size, tUserData& data,
                        tUserDataCount& leftOut, const tProgress& progress) {
  tXmlReader reader;
  reader.OpenAnyText(InUtf8(std::move(read)), size);
  tGpxImport import;
  reader.Parse(import.Table(), progress);
  if (!reader.IsWhole() || !import.isKnownFormat) return kFileDamaged;
  data = std::move(import.data);
  leftOut = import.leftOut;
  return kLoaded;
}
