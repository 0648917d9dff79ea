#pragma once

#include <atomic>
#include <string>

#include "host/can_line.h"
#include "n2k/devices/bus_data.h"
#include "n2k/rate.h"

/** The unit's NMEA 2000 plug as the stack uses it, with a count and a log of what goes through. */
class tCanPlug : public host::CanLine {
 public:
  /** False when the unit has neither an adapter of its own nor another unit's to go through. */
  bool Open();
  bool Read(tCanFrame& frame) override;
  bool Write(const tCanFrame& frame) override;

  // ---- for the NMEA 2000 task, with no lock held
  tBusStatistics Measure();
  void WriteLog();

 private:
  void Log(tCanFrame frame, bool isSent);

  int handle = 0;
  std::atomic<int> sendErrors = 0;
  std::atomic<int> receiveErrors = 0;
  tRate sentRate, receivedRate, sendErrorRate, receiveErrorRate;
  std::string lines;  // guarded by the kernel lock
};
