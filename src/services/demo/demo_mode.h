#pragma once

#include <atomic>
#include <functional>
#include <optional>
#include <vector>

#include "storage/file_info.h"

/** What an area does in a shop, where the unit shows what it can do. */
struct tDemoPart {
  /** The demo begins, maybe once more: the area is as new, whatever somebody did to it. */
  std::function<void()> begin = [] {};
  /** Offered the files of the cards until it says true: it shows this one. `isIce` asks for what ice
   *  fishers want to see. */
  std::function<bool(const tFileInfo& file, bool isIce)> show = [](auto&, bool) { return false; };
  /** Offered files again when cards have changed. */
  bool followsCards = false;
  /** The unit has a user again. */
  std::function<void()> end = [] {};
};

/** The demo. It begins when the unit starts with kDemoModeSetting on, and again when the navigator's
 *  tour is over; switching the setting off ends it at once. All user data goes: what a user had is
 *  written to "Data.usr" beside the unit's own files first. */
class tDemoMode {
 public:
  /** Before the tasks start. */
  void Add(tDemoPart part) { parts.push_back(std::move(part)); }

  bool IsOn() const { return isOn; }
  /** The files of all cards. */
  std::vector<tFileInfo> ListFiles() const;
  /** For tests, which have no cards. */
  void PretendFiles(std::vector<tFileInfo> files) { pretended = std::move(files); }

  // ---- on the EventGenerator task
  void Begin();
  void Set(bool on);
  void OnFilesChanged();

 private:
  void ShowFiles(bool onlyFollowers);

  std::vector<tDemoPart> parts;
  std::optional<std::vector<tFileInfo>> pretended;
  std::atomic<bool> isOn = false;
  bool trailsAreDemos = false;  // tDemoModeSetting's, until the demo has ended
};

tDemoMode& DemoMode();

/** Before the tasks start. */
void StartDemoMode();
