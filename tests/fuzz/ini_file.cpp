// links: host
#include "host/ini_file.h"

#include <unistd.h>

#include <fstream>

#include "fuzz/fuzz.h"

/** Whatever a user has done to the file, a value written into it is found there again. */
bool FuzzIniFile(std::span<const std::uint8_t> bytes) {
  static const std::string file = testing::TempDir() + "/fuzz" + std::to_string(getpid()) + ".ini";
  std::ofstream(file, std::ios::binary)
      .write(reinterpret_cast<const char*>(bytes.data()),
             static_cast<std::streamsize>(bytes.size()));
  host::ReadIniNumber(file, "WINDOW POSITION", "X");
  const bool found = host::WriteIni(file, "WINDOW POSITION", "X", "-12") &&
                     host::ReadIniNumber(file, "WINDOW POSITION", "X") == -12;
  unlink(file.c_str());
  return found;
}
FUZZ(FuzzIniFile, {"[SERIAL PORTS]\nPort0=/dev/ttyUSB0\n\n[WINDOW POSITION]\nX=200\nY=68\n"})
