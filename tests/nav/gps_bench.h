#pragma once

#include <gtest/gtest.h>

#include <array>
#include <string>
#include <vector>

#include "bench/serial_cable.h"
#include "bench/task_bench.h"
#include "nav/gps/gps_news.h"
#include "nav/serial/serial_settings.h"

/** The GPS service with a cable in each serial port, and somebody who hears its news. Every test
 *  begins with a unit that has heard no receiver for a while. */
class tGpsBench : public testing::Test {
 public:
  static void StartListener();

 protected:
  std::array<tSerialCable, 3> cables;

  struct tHeard {
    std::vector<tGpsTime> times;
    std::vector<tGpsFix> fixes;
    std::vector<tSatelliteStatus> satellites;
    std::vector<tCorrectionStatus> corrections;
  };
  static tHeard heard;

  void SetUp() override;
  void TearDown() override;
  static void UsePorts(const tSerialPortSettings& ports);
  /** Port 1 with a receiver. */
  static tSerialPortSettings ReceiverOnPort1(int baudIndex = 2);
};

/** A sentence as it comes over the wire, from what stands between '$' and '*'. */
std::string Wire(const std::string& fields);
