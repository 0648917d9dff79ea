#pragma once

#include "nav/gps/position_report.h"

/** The boat's way: round and round the practice island, from mark to mark. */
namespace lap {

constexpr int kMarks = 6;
constexpr double kKnots = 6;

/** Marks are counted on from lap to lap. */
tLatLon Mark(int number);
/** The one that lies ahead so many seconds after the start; the first is two minutes away. */
int MarkAhead(int second);
/** What a receiver on board knows then. */
tPositionReport ReportAt(int second);

}  // namespace lap
