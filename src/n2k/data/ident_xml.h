#pragma once

#include <string>

#include "core/text/xml_reader.h"
#include "userdata/data_ident.h"

/** Which reading a box shows and where from, as files of screen layouts say it: the element
 *  <devicedataident>. */

/** The whole element, one line for each tag or value, each ended by a line feed. */
std::string DeviceDataIdentXml(const tDeviceDataIdent& item);

/** The row for the table of the element above it. It writes into `item`, which must outlive the
 *  reading; what is missing or out of range stays as it was. A type may be given by its English
 *  name, as in "water temp". */
tXmlElement DeviceDataIdentElement(tDeviceDataIdent& item);
