#pragma once

#include <bitset>

#include "map/chart_engine/file/map.h"

namespace chart {

/** One map at one of its zooms, and the part of it that a screen of some size takes in. It lives no
 *  longer than the map's file. */
class tChartView {
 public:
  /** A zoom above that of the whole map gives the whole map. The screen is taken in steps of 256
   *  pixels, and the view is moved to whole squares of the map and to inside its edges. */
  tChartView(const tMap& map, int zoom, tPoint centreMetres, tPoint screenSize);

  const tMap& Map() const { return *map; }
  int Zoom() const { return zoom; }
  /** Closer than the map was made for. */
  bool IsMagnified() const { return zoom < tMap::kNativeZoom; }
  /** 0 when magnified. */
  int Level() const { return IsMagnified() ? 0 : zoom - tMap::kNativeZoom; }
  double Range() const { return map->RangeAt(zoom); }
  /** Close enough for the large symbols. */
  bool IsNear() const;

  /** What the screen takes in, in metres. */
  const tBox& Box() const { return box; }
  /** False when an edge of the map kept it from being where it was wanted. */
  bool IsCentred() const { return centred; }

  /** The meridians and parallels that suit the range, in minutes of arc. */
  struct tGrid {
    double step;
    double latitude;  // of the crossing south-west of the middle
    double longitude;
  };
  tGrid Grid() const;

  /** By a layer's category. */
  std::bitset<256> hiddenLayers;

 private:
  const tMap* map;
  int zoom;
  tBox box;
  bool centred = true;
};

}  // namespace chart
