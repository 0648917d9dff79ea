#pragma once

#include <asm/termbits.h>
#include <fcntl.h>
#include <sys/ioctl.h>
#include <unistd.h>

#include <optional>
#include <random>

#include "bench/task_bench.h"
#include "radar_log/simulated_scanner.h"

/** The far end of port 1. Bytes reach the unit in pieces of any size, and not at all while the two
 *  ends run at different rates. */
class tScannerOnPty {
 public:
  tScannerOnPty() {
    grantpt(master);
    unlockpt(master);
    // Held open, so that the line outlives the unit's closing it for another rate.
    const int slave = open(Device().c_str(), O_RDWR | O_NOCTTY);
    struct termios2 raw {};
    raw.c_cflag = CS8 | CREAD | CLOCAL;
    ioctl(slave, TCSETS2, &raw);
  }

  std::string Device() const { return ptsname(master); }

  /** Lets time pass for unit and scanner. */
  void Wait(int ms) {
    for (; ms > 0; ms -= 10) {
      bench::Wait(10);
      struct termios2 line {};
      ioctl(master, TCGETS2, &line);
      const bool ratesMatch = static_cast<int>(line.c_ospeed) == scanner->Baud();
      char heard[4096];
      const ssize_t count = read(master, heard, sizeof heard);
      const bool isConnected = ratesMatch && !isCut;
      if (count > 0 && isConnected) scanner->Hear(std::string(heard, count));
      const std::string said = scanner->Run(10);
      if (isConnected) onItsWay += said;
      const ssize_t written = write(master, onItsWay.data(), random() % (onItsWay.size() + 1));
      onItsWay.erase(0, std::max<ssize_t>(written, 0));
    }
  }

  std::optional<tSimulatedScanner> scanner;
  std::string onItsWay;
  bool isCut = false;

 private:
  const int master = posix_openpt(O_RDWR | O_NOCTTY | O_NONBLOCK);
  std::mt19937 random;
};
