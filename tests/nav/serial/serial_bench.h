#pragma once

#include <gtest/gtest.h>

#include <array>
#include <string>
#include <vector>

#include "bench/serial_cable.h"
#include "bench/task_bench.h"
#include "kernel/host/serial_ports.h"
#include "nav/gps/receiver_mail.h"

/** What the GPS service would get, each sentence behind the number of its port. */
struct tHeard {
  std::vector<std::string> sentences;
  std::vector<tReceiverMessage> messages;
  std::vector<tBeaconStatus> beacons;
};

/** The serial server with a cable in each port. */
class tSerialBench : public testing::Test {
 protected:
  std::array<tSerialCable, 3> cables;
  static tHeard heard;

  void SetUp() override;
  void TearDown() override;
  /** What a port has written since the last call, without the zeros that lead its peer to a new
   *  speed. */
  std::string Written(int port);

  friend void StartListener();
};
