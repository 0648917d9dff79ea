#pragma once

#include "make_chart/source/chart.h"
#include "make_chart/writer/bytes.h"

namespace chartmaker {

/** The table container with the chart's ports and stations. It may lie anywhere in a file. */
tBytes ContainerOf(const tChart& chart);

}  // namespace chartmaker
