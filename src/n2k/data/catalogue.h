#pragma once

#include <optional>
#include <vector>

#include "core/geo/lat_lon.h"
#include "n2k/data/data_types.h"
#include "services/sensors/n2k_device.h"

/** Every number that a gauge or a data box can show, whoever delivers it: the unit's own sensors, a
 *  device of the network, the navigator or the fuel computer.
 *
 *      const tDataValue depth = GetDataValue(tDeviceDataIdent(DataIdent(kDepthData)));
 *      if (depth.IsValid()) ...
 *
 *  That is for the unit's own readings. One of the network has no usual source, and asked for like
 *  this it is never valid: FindDataSource finds its device, with the flag kAutomatic.
 *
 *  For any task. The calls take the locks they need and hand out copies; the caller may hold a
 *  window's or the system object's mutex, but not BusData(). When readings or sources come and go,
 *  windows get kBusDataEvent. Texts: value_text.h and data_names.h. */

/** In the units of tDataValue, or converted to the user's. What is not there comes back as not valid,
 *  with the value that it had when it was last asked for. */
tDataValue GetDataValue(const tDeviceDataIdent& item, bool convert = false);

struct tDataPosition {
  tLatLon position;  // the last one, also when it is not valid any more
  bool isValid = false;
};
tDataPosition GetDataPosition(const tDeviceIdent& source);

/** A copy of the source with all its readings; the plain device when there is no such source. */
tN2kDevice GetDataSource(const tDeviceIdent& source);

tDataCategory GetDataCategory(const tDeviceDataIdent& item);

/** The user's own name for what is measured, or none; its device may be silent. */
void SetValueCaption(const tDeviceDataIdent& item, const tString& caption);
/** Keeps a reading from being dropped for another 10 s. */
void TouchDataItem(const tDeviceDataIdent& item);

/** Looks for who has a valid reading of this kind: among all sources when it has the flag
 *  kAutomatic or kFindSource, else among the GPS receivers. No depth is ever found: with one of the
 *  flags `found` gets the unit's own sonar all the same, and a sounder that the user chose stays. */
bool FindDataSource(const tDataIdent& wanted, tDeviceDataIdent& found);
/** Everybody who has this kind of reading. */
std::vector<tDeviceDataIdent> CollectDataSources(const tDataIdent& wanted, bool validOnly = false,
                                                 bool firstOnly = false);
/** Every reading of every source, and all that the unit can work out. */
std::vector<tDeviceDataIdent> EnumerateDataItems();
