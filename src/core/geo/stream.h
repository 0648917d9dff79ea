#pragma once

#include "core/geo/mercator.h"
#include "core/geo/screen_point.h"
#include "core/stream.h"

/** Positions and points in messages, records and logs. */

inline tStream& WriteLatLon(tStream& stream, const tLatLon& position) {
  return stream.WriteDouble(position.lat).WriteDouble(position.lon);
}
inline tStream& ReadLatLon(tStream& stream, tLatLon& position) {
  return stream.ReadDouble(position.lat).ReadDouble(position.lon);
}

inline tStream& WriteMercatorPoint(tStream& stream, const tMercatorPoint& point) {
  return stream.WriteInt32(point.y).WriteInt32(point.x);
}
inline tStream& ReadMercatorPoint(tStream& stream, tMercatorPoint& point) {
  return stream.ReadInt32(point.y).ReadInt32(point.x);
}

inline tStream& WriteMercatorRect(tStream& stream, const tMercatorRect& rect) {
  return stream.WriteInt32(rect.y0).WriteInt32(rect.x0).WriteInt32(rect.y1).WriteInt32(rect.x1);
}
inline tStream& ReadMercatorRect(tStream& stream, tMercatorRect& rect) {
  return stream.ReadInt32(rect.y0).ReadInt32(rect.x0).ReadInt32(rect.y1).ReadInt32(rect.x1);
}

inline tStream& WriteScreenPoint(tStream& stream, const tScreenPoint& pixel) {
  return stream.WriteInt16(pixel.x).WriteInt16(pixel.y);
}
inline tStream& ReadScreenPoint(tStream& stream, tScreenPoint& pixel) {
  return stream.ReadInt16(pixel.x).ReadInt16(pixel.y);
}
