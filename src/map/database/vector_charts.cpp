#include "map/database/vector_charts.h"

namespace {
tVectorCharts gNoCharts;
tVectorCharts* gCharts = &gNoCharts;
}  // namespace

tVectorCharts& VectorCharts() { return *gCharts; }
void SetVectorCharts(tVectorCharts* charts) { gCharts = charts ? charts : &gNoCharts; }
