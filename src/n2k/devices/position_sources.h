#pragma once

#include <atomic>

#include "n2k/can/message.h"
#include "nav/gps/position_report.h"
#include "userdata/data_ident.h"

/** The unit has a receiver inside, or one on a serial port. */
bool HasOwnReceiver();

/** Chooses among the GPS receivers of the network, and passes what the chosen one says on to the GPS
 *  service. A better receiver takes over only with "Auto GPS Selection"; one that has gone is always
 *  replaced. For the NMEA 2000 task, with no lock held. */
class tPositionSources {
 public:
  void OnMessage(const tN2kMessage& message, const tDeviceIdent& sender);
  /** Every few seconds: looks for another when the chosen one has gone. */
  void Review();
  /** As counted at the last review. For any task. */
  int Receivers() const { return receivers; }

 private:
  bool IsBetter(const tN2kMessage& message, bool isChosen);

  std::atomic<int> receivers = 0;
  bool takesAny = false;
  double chosenDilution = 0;
  tN2kName reporter;
  tPositionReport report;
};
