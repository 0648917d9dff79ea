#pragma once

#include <gmock/gmock.h>

#include <filesystem>
#include <map>

#include "bench/can_bus.h"
#include "bench/serial_cable.h"
#include "bench/task_bench.h"
#include "bench/unit_keys.h"

/** The whole unit with a card slot, a folder in drive B, a cable on port 1 and a bus. */
class tWorkshop : public testing::Test {
 protected:
  using tFiles = std::map<std::string, std::string>;

  tWorkshop();

  /** A fresh card takes the last one's place, and "Browse Files" opens on the first of its files. */
  static void Browse(const tFiles& files);
  static void InsertCard(const tFiles& files, bool isFormatted = true);
  /** The card comes back with the chain of its first file ending after some 40 KB. */
  static void TearFirstFile();
  /** As mtools reads it, once fsck.fat has found nothing to complain about. */
  static tFiles FilesOnCard();
  static std::string CardLabel();
  static std::filesystem::path Stick();

  static std::string Screen();
  static std::string ReadFile(const std::filesystem::path& path);
  static std::string Noise(std::size_t size);

  static tSerialCable& Cable();
  static tSerialCable& ReceiverCable();  // on port 0
  /** A device of the PC in place of the cable, when the port is opened next. Empty: the cable. */
  static void UseDevice(const std::string& path);
  static tCanBus& Bus();
};
