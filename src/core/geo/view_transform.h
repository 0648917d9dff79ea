#pragma once

#include <array>
#include <cstdint>
#include <optional>

#include "core/geo/clip_segment.h"
#include "core/geo/mercator.h"
#include "core/geo/screen_point.h"
#include "core/ref.h"

struct tRgb555Surface;

struct tScreenSegment {
  tScreenPoint start;
  tScreenPoint end;

  bool operator==(const tScreenSegment&) const = default;
};

/**
 * One view of the map: which part of the world is shown, on how many pixels, turned how far, and
 * tilted or not. Built anew for each picture and copied freely.
 *
 * "World" points are map points. "Relative" ones count from `origin`, the short way round, so a
 * view over the date line needs no care. Pixels count from the north-west corner.
 */
class tViewTransform {
 public:
  tViewTransform() = default;
  /** `unitScale` divides `groundMetresPerPixel` only. */
  tViewTransform(const tMercatorPoint& southWest, const tMercatorPoint& northEast,
                 const tScreenPoint& screen, int rotationDegrees,
                 const tMercatorPoint& centreOfRotation, float unitScale = 1,
                 bool isPerspective = false, const tScreenPoint& tiltedPicture = {});

  struct tWorldSize {
    int32_t height = 1;
    int32_t width = 1;
  };

  tMercatorPoint origin;
  tMercatorPoint farCorner;
  tWorldSize worldSize;
  tScreenPoint screenSize;
  /** Degrees; the course that points up. */
  int16_t rotation = 0;
  float cosRotation = 1;
  float sinRotation = 0;
  /** Relative. */
  tMercatorPoint rotationCentre;
  /** Pixels per map metre. */
  float scaleX = 1;
  float scaleY = 1;
  /** Whole map metres for a pixel, and metres on the ground in the middle of the view. */
  int32_t metresPerPixel = 1;
  float groundMetresPerPixel = 1;
  /** Relative: what the turned screen covers, and the same with half a view more on every side. */
  tMercatorRect visibleRect;
  tMercatorRect marginRect;
  bool perspective = false;
  tScreenPoint perspectiveSize;
  /** For whoever draws: one height for each pixel, shared by all copies of the view. */
  tRefArray<int16_t> buffer;

  tMercatorPoint ToRelative(const tMercatorPoint& world) const;
  tMercatorPoint ToAbsolute(const tMercatorPoint& relative) const;
  /** Like `ToRelative`, but may go the long way round. */
  tMercatorPoint SubtractOrigin(const tMercatorPoint& world) const;

  tMercatorPoint Rotate(const tMercatorPoint& relative) const;
  tMercatorPoint Unrotate(const tMercatorPoint& turned) const;
  /** The box around the turned (or, with `inverse`, turned back) corners of a relative one. */
  tMercatorRect BoundingBox(const tMercatorRect& relative, bool inverse) const;

  /** From and to a point that is turned already. */
  tScreenPoint RelativeToScreen(const tMercatorPoint& turned) const;
  tMercatorPoint ScreenToRelative(const tScreenPoint& pixel) const;

  /** Far outside the view the pixel may be any: ask `WorldToScreenIfNear` when unsure. */
  tScreenPoint WorldToScreen(const tMercatorPoint& world) const;
  std::optional<tScreenPoint> WorldToScreenIfNear(const tMercatorPoint& world) const;
  tMercatorPoint ScreenToWorld(const tScreenPoint& pixel) const;

  /** All rectangles here are world ones. The wrapped tests also find one that lies a turn away. */
  bool IsRectVisible(const tMercatorRect& world) const;
  bool IsRectVisibleWrapped(const tMercatorRect& world) const;
  bool ContainsRotationCentre(const tMercatorRect& world) const;

  /** False when nothing of the segment is left. */
  bool ClipRelativeSegment(tMercatorPoint& start, tMercatorPoint& end) const;
  bool ClipToScreen(tPlanePoint& start, tPlanePoint& end) const;
  /** To the screen with half of its size more on every side. */
  bool ClipToScreenMargin(tPlanePoint& start, tPlanePoint& end) const;

  /** Nothing when the segment doesn't meet the view. */
  std::optional<tScreenSegment> ProjectRelativeSegment(tMercatorPoint start,
                                                       tMercatorPoint end) const;
  std::optional<tScreenSegment> ProjectSegment(const tMercatorPoint& start,
                                               const tMercatorPoint& end) const;
  /** As it is, and once more a turn away: a wide view may show it at both ends. */
  std::array<std::optional<tScreenSegment>, 2> ProjectSegmentWrapped(
      const tMercatorPoint& start, const tMercatorPoint& end) const;

  struct tDirection {
    tPlanePoint start;
    tPlanePoint delta;
  };
  /** Where a segment starts and how far it goes, in pixels, also outside the screen. */
  tDirection ProjectSegmentDelta(const tMercatorPoint& start, const tMercatorPoint& end) const;

  /**
   * From the flat picture to the tilted one and back; without `perspective` nothing changes. False
   * when the point has no place there. A direction in degrees can be turned along with it.
   */
  bool FlatToPerspective(tScreenPoint& pixel) const;
  bool FlatToPerspective(tScreenPoint& pixel, int32_t& degrees) const;
  /** Leaves the point alone when it has no place. */
  bool FlatToPerspective(tPlanePoint& pixel) const;
  bool PerspectiveToFlat(tScreenPoint& pixel) const;

  /** How far from `target` a symbol is seen that stands `offset` pixels from a place. */
  std::optional<int32_t> ScreenDistanceSquared(const tMercatorPoint& world,
                                               const tScreenPoint& offset,
                                               const tScreenPoint& target) const;

  /**
   * Fills the tilted picture at `targetOrigin` from the flat one at `sourceOrigin`, the sky
   * included. `smooth` blends and averages pixels instead of taking the nearest.
   */
  void WarpPerspective(const tRgb555Surface& source, const tScreenPoint& sourceOrigin,
                       const tRgb555Surface& target, const tScreenPoint& targetOrigin,
                       bool smooth) const;

 private:
  /** The flat picture ends this many rows above the lower edge of the tilted one. */
  static constexpr int32_t kFlatRowsBelow = 250;

  tMercatorPoint Turned(const tMercatorPoint& relative, float sine) const;
  /** Where the eye of the tilted view stands, in rows; 0 when the picture is too small to tilt. */
  int32_t EyeDistance() const;
  bool TiltPoint(tScreenPoint& pixel, int32_t* degrees) const;
};
