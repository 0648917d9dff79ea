#pragma once

namespace mapmaker {

/** The layer of a town's area and those that follow it, for areas of its kind that overlap. */
constexpr int kTiers = 3;

/** The order of drawing, for all our maps. Areas of one colour that overlap in a layer would cancel
 *  each other, so each fill has its own. Overlays and the radar picture come at 271 and 272. */
enum tLayer : int {
  kLayerWorldWater = 100,
  kLayerSatellite = 110,
  kLayerWorldRivers = 120,
  kLayerGround = 200,
  kLayerBuiltUp = 205,
  kLayerWorks = 208,
  kLayerPark = 210,
  kLayerGrass = 213,
  kLayerWood = 216,
  kLayerSand = 219,
  kLayerTerrain = 225,
  kLayerStreams = 226,
  kLayerShores = 227,
  kLayerSea = 228,
  kLayerBeaches = 229,
  kLayerLakes = 232,
  kLayerShallows = 235,
  kLayerPiers = 240,
  kLayerBuildings = 250,
  kLayerContours = 300,
  kLayerJetties = 310,
  kLayerProvinces = 320,
  kLayerBorders = 325,
  kLayerPaths = 330,
  kLayerRailways = 335,
  kLayerRoads = 340,
  kLayerRoadNames = 500,
  kLayerPoints = 510,
  kLayerStations = 520,
  kLayerTowns = 530,
};

}  // namespace mapmaker
