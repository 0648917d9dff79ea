#pragma once

#include <cstdint>
#include <span>

#include "core/text/xml_reader.h"
#include "instruments/gauges/dial_info.h"

class tXmlWriter;

/** The <dialinfo> element of layout files. It does not hold the kind. */
void WriteDialInfoXml(const tDialInfo& info, tXmlWriter& xml);

/** Reads that element into `info`, and into `measures` where given; both must outlive the result.
 *  What the element lacks, or has out of range, stays as it was. */
tXmlElement DialInfoElement(tDialInfo& info, tDialMeasures* measures = nullptr);

/** The same for a ".gdx" file, which is that element alone. A damaged one changes nothing. */
void ReadDialDefinition(std::span<const std::uint8_t> file, tDialInfo& info,
                        tDialMeasures& measures);
