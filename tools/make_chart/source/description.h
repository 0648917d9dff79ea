#pragma once

#include "make_chart/source/chart.h"

namespace chartmaker {

/** A made-up chart; assets/maps/practice_chart.txt explains how one is described. */
tChart ReadDescription(const std::string& path);

}  // namespace chartmaker
