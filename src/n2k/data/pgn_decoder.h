#pragma once

#include <vector>

#include "n2k/can/message.h"
#include "services/sensors/n2k_device.h"

/** Whether DecodeN2kPgn makes readings of it. */
bool IsSensorPgn(std::uint32_t pgn);

struct tDecoded {
  /** All that the message carries, also what is not available, but nothing that another tells better. */
  std::vector<tDataValue> readings;
  /** Warnings that the device did not give before. */
  std::vector<tDeviceAlarm> newAlarms;
  /** The device has other kinds of readings, another state or other warnings than before. */
  bool isNews = false;
};

/** Takes a sensor's message into the record of the device that sent it: its readings and warnings, its
 *  state and instance, and what kind of device it is, unless that is known. */
tDecoded DecodeN2kPgn(const tN2kMessage& message, tN2kDevice& device);
