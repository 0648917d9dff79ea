#include "host/serial_line.h"

// Rates that termios.h has no name for need the kernel's own record, which that header excludes.
#include <asm/termbits.h>
#include <fcntl.h>
#include <sys/file.h>
#include <sys/ioctl.h>
#include <unistd.h>

#include <cerrno>

namespace host {
namespace {

constexpr int kFirstRate = 4800;

class tTtyLine : public SerialLine {
 public:
  explicit tTtyLine(int file) : file(file) {
    SetRate(kFirstRate);
    const int lines = TIOCM_DTR | TIOCM_RTS;
    ioctl(file, TIOCMBIC, &lines);
  }
  ~tTtyLine() override {
    // Closing would wait for a peer that reads no more. A pseudo-terminal never makes it wait, and
    // flushing one takes back bytes that count as sent.
    if (!IsDrained()) ioctl(file, TCFLSH, TCOFLUSH);
    close(file);
  }

  std::optional<int> Read(std::span<std::uint8_t> to) override {
    const auto count = read(file, to.data(), to.size());
    if (count > 0) return static_cast<int>(count);
    return count < 0 && IsForNow() ? std::optional(0) : std::nullopt;
  }

  std::optional<int> Write(std::span<const std::uint8_t> from) override {
    const auto count = write(file, from.data(), from.size());
    if (count >= 0) return static_cast<int>(count);
    return IsForNow() ? std::optional(0) : std::nullopt;
  }

  bool IsDrained() override {
    int waiting = 0;
    return ioctl(file, TIOCOUTQ, &waiting) != 0 || waiting == 0;
  }

  void SetRate(int baud) override {
    struct termios2 line {};
    line.c_cflag = CS8 | CREAD | CLOCAL | BOTHER;
    line.c_ispeed = line.c_ospeed = static_cast<speed_t>(baud);
    line.c_cc[VMIN] = 1;  // so that a read of nothing tells a quiet line from one that is gone
    ioctl(file, TCSETS2, &line);
  }

 private:
  static bool IsForNow() { return errno == EAGAIN || errno == EINTR; }

  int file;
};

}  // namespace

std::unique_ptr<SerialLine> OpenSerialLine(const std::string& device) {
  const int file = open(device.c_str(), O_RDWR | O_NOCTTY | O_NONBLOCK | O_CLOEXEC);
  if (file < 0) return nullptr;
  // The lock ends with the program, however that ends. TIOCEXCL would stay on a pseudo-terminal.
  if (!isatty(file) || flock(file, LOCK_EX | LOCK_NB) != 0) {
    close(file);
    return nullptr;
  }
  return std::make_unique<tTtyLine>(file);
}

}  // namespace host
