#pragma once

#include <functional>
#include <string>

#include "bench/outing/cards.h"
#include "bench/outing/full_bus.h"
#include "bench/plugs.h"
#include "radar_log/simulated_scanner.h"

/** Everything at once: a receiver on port 0 of a boat that sails round the practice island, a scanner
 *  on port 1, a full bus, and a unit that follows the route, records sonar and radar and shows its
 *  map with data boxes. The devices live by the unit's tick, on whichever clock that runs:
 *
 *      bench::AddFactoryFiles(folder);
 *      MakeCard(folder + "/card.img", 256);
 *      plugs.Connect();
 *      ...  // the kernel starts
 *      auto& outing = *new tOuting(plugs, bench::Wait);
 *      if (const std::string missing = outing.SetOut(); !missing.empty()) ...
 *
 *  For a thread that is no task. An outing lasts as long as the program. */
class tOuting {
 public:
  /** Of the logs that SetOut begins. */
  static constexpr const char* kLogName = "Outing";

  /** `wait` lets so many milliseconds pass. */
  tOuting(tPlugs& plugs, std::function<void(int ms)> wait);

  /** Does what the user would, whatever state the unit is in; that takes some ten seconds. Gives
   *  what Missing() says then. */
  [[nodiscard]] std::string SetOut();
  /** What does not run, in words; empty when all does. */
  std::string Missing();

  /** Ends the logs, and begins those of this name on the card. SetOut does it unless both run. */
  void Record(const std::string& name);
  void StopRecording();

  // ---- the devices; read between two waits of a clock that is turned by hand
  int FixesSent() const { return second; }
  const tFullBus& Bus() const { return bus; }

 private:
  void Tick(int ms);
  void SendFix();
  void RunScanner(int ms);

  void OnTask(const std::function<void()>& body);
  void PressExit();
  void ClosePopups();
  void StartRadar();

  tPlugs& plugs;
  const std::function<void(int ms)> wait;
  tFullBus bus;
  tSimulatedScanner scanner;
  int second = 0;
  int msOfSecond = 0;
};
