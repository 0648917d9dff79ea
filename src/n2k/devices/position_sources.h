#pragma once

#include <atomic>
#include <list>

#include "n2k/data/gnss_decoder.h"
#include "userdata/data_ident.h"

/** The unit has a receiver inside, or one on a serial port. */
bool HasOwnReceiver();

/** Chooses among the GPS receivers of the network, and passes what the one in use says on to the GPS
 *  service. With "Auto GPS Selection" that is the best of those that have a position. Without it, the
 *  user's choice is replaced only while it is off the network. The unit's own receiver keeps
 *  its place as long as it has a position, but for the one that it only stands in for. While no receiver
 *  has one, another device that knows its position stands in. For the NMEA 2000 task, with no lock
 *  held. */
class tPositionSources {
 public:
  void OnMessage(const tN2kMessage& message, const tDeviceIdent& sender);
  /** Every few seconds: forgets those that have gone. */
  void Review();
  /** As counted at the last review. For any task. */
  int Receivers() const { return receivers; }

 private:
  struct tReceiver {
    tN2kName name;
    tGnssReport report;
    /** It counts as having a position until then. */
    std::int64_t patienceEndsMs;

    bool HasPosition() const;
    /** Its time goes on, beyond the last position that the unit knew. That of an echo does not. */
    bool TellsNewMoment();
    double Dilution() const;
  };
  tReceiver& Receiver(const tN2kName& name);
  bool TakesOver(const tDeviceIdent& sender, const tDeviceIdent& inUse);

  std::atomic<int> receivers = 0;
  std::list<tReceiver> heard;
};
