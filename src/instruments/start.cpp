#include "instruments/start.h"

#include "instruments/layoutfile/layout_transfer.h"
#include "instruments/overlays/overlay_set.h"
#include "instruments/pages/gauges_page.h"
#include "instruments/pages/temperature_graph.h"
#include "instruments/screens/data_viewer.h"
#include "instruments/screens/overlay_list.h"
#include "services/demo/demo_mode.h"
#include "storage/file_type.h"
#include "userdata/data_storage_proxy.h"

namespace {

/** As on a new unit, also for the next start. */
void ShowFirstBoxes() {
  tDataStorageProxy()->DeleteSettings(tOverlaySet::kRecord);
  UpdateStoredOverlays();
}

/** Each of them: one may have the sonar's pages and another the map's. */
bool LoadDemoLayout(const tFileInfo& file, bool) {
  if (file.fileType == kDemoOverlayFile) StartLayoutLoad(file.fileId);
  return false;
}

}  // namespace

void StartInstruments() {
  AddGaugesPage();
  AddTemperatureGraph();
  AddOverlayList();
  AddDataPanelChoice();
  UpdateStoredOverlays();
  DemoMode().Add({.begin = ShowFirstBoxes, .show = LoadDemoLayout});
}
