#include "services/demo/erase_user_data.h"

#include <algorithm>
#include <string>

#include "core/trace.h"
#include "host/file.h"
#include "kernel/host_wait.h"
#include "kernel/start.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/system_event.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/recent_destinations.h"
#include "userdata/user_data.h"
#include "userdata/user_data_file.h"

namespace {

std::string FileNumber(int number) {
  return HostFiles().folder + "/Data" + (number > 1 ? " " + std::to_string(number) : "") + ".usr";
}

bool Keep(const tUserData& data, bool trailsAreDemos) {
  const bool hasOwnTrail = !trailsAreDemos && std::ranges::any_of(data.trails, [](auto& trail) {
    return trail.track.Count() > 0;
  });
  if (!hasOwnTrail && data.waypoints.empty() && data.routes.empty() && data.icons.empty()) {
    return true;
  }

  int number = 1;
  while (host::FileStatus(FileNumber(number))) ++number;
  const tByteArray bytes = WriteUserDataFile(data);
  host::tFile file(FileNumber(number), host::tFile::tAccess::Create);
  tHostWait wait;
  return file.WriteAt(0, bytes.data(), bytes.size()) && file.Sync();
}

}  // namespace

bool EraseUserDataForDemo(bool trailsAreDemos) {
  const tDataStorageProxy store;
  if (!Keep(CopyUserData(*store.operator->()), trailsAreDemos)) {
    DbgPrintf("Demo: user data stays, since it cannot be kept in a file");
    return false;
  }
  store->DeleteAllRoutes();
  store->DeleteAllWaypoints();
  store->DeleteAllTrails();
  store->DeleteAllIcons();
  store->DeleteSettings(kRecentDestinations.number);
  System().PostEvent(kUserDataEvent);
  return true;
}
