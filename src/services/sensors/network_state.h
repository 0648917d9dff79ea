#pragma once

/** What is asked of the NMEA 2000 network by those who work with it and without it. It enters itself
 *  before the tasks start. For any task, under any lock. */
class tNetworkState {
 public:
  virtual ~tNetworkState() = default;
  /** The unit is plugged into a network on which somebody else has been heard. */
  virtual bool IsRunning() const { return false; }
  virtual int GpsReceivers() const { return 0; }
};

const tNetworkState& NetworkState();
/** Null puts the quiet one back. */
void SetNetworkState(const tNetworkState* network);
