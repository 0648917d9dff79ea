#pragma once

#include <cstdint>

#include "core/geo/mercator.h"
#include "core/text/string.h"

/** Whose a waypoint is. All but the user's own go when the last route lets go of them. */
enum class tWaypointKind : std::uint8_t {
  User,
  RoutePoint,  // a numbered point that was made for a route
  MapObject,   // stands for an object of the map, by its name and position; not drawn itself
};

struct tWaypoint {
  static constexpr std::int32_t kNoAltitude = -10000;
  static constexpr float kNoDepth = 99999.0F;
  static constexpr std::uint16_t kDefaultSymbol = 10000;
  /** Of the vessels that have called by radio: for help, or to say where they are. */
  static constexpr std::uint16_t kDistressSymbol = 114, kCallSymbol = 116;

  tMercatorPoint position;
  std::int32_t altitude = kNoAltitude;  // feet
  float depth = kNoDepth;               // feet
  tString name;
  tString comment;        // up to three parts with "~" between them
  std::int32_t time = 0;  // seconds since 2000
  /** A user symbol, 10000 to 10082, or that of a call. 0 stands for the default one. */
  std::uint16_t symbol = kDefaultSymbol;
  tWaypointKind kind = tWaypointKind::User;

  bool IsCall() const { return symbol == kDistressSymbol || symbol == kCallSymbol; }
  /** Called "(3)" by its place in the route that it was made for, which changes with the route. */
  bool IsNumbered() const {
    constexpr int kLongest = 5;  // "(100)"
    const int length = name.Length();
    return kind == tWaypointKind::RoutePoint &&
           (length == 0 || (length <= kLongest && name[0] == '(' && name[length - 1] == ')'));
  }
  bool operator==(const tWaypoint&) const = default;

  void Fields(auto& record) {
    record.Int32(position.y, position.x, altitude).Float(depth).Text(name, comment);
    record.Int32(time).UInt16(symbol).UInt8(kind);
  }
};
