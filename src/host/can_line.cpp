#include "host/can_line.h"

#include <linux/can.h>
#include <linux/can/raw.h>
#include <net/if.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cerrno>

#include "host/clock.h"

namespace host {
namespace {

class tSocketCanLine : public CanLine {
 public:
  explicit tSocketCanLine(int socket) : socket(socket) {}
  ~tSocketCanLine() override { close(socket); }

  bool Read(tCanFrame& frame) override {
    can_frame raw{};
    do {
      if (read(socket, &raw, sizeof raw) != sizeof raw) return Fail();
    } while (raw.can_id & CAN_RTR_FLAG);  // asks for data, has none
    const bool extended = raw.can_id & CAN_EFF_FLAG;
    frame.flags = extended ? tCanFrame::Extended : tCanFrame::Standard;
    frame.id = raw.can_id & (extended ? CAN_EFF_MASK : CAN_SFF_MASK);
    frame.length = std::min<std::uint8_t>(raw.len, CAN_MAX_DLEN);
    std::copy_n(raw.data, frame.data.size(), frame.data.begin());
    frame.time = static_cast<std::uint16_t>(TheClock().Milliseconds());
    return true;
  }

  bool Write(const tCanFrame& frame) override {
    can_frame raw{};
    raw.can_id = frame.id | (frame.flags & tCanFrame::Extended ? CAN_EFF_FLAG : 0);
    raw.len = frame.length;
    std::copy_n(frame.data.begin(), frame.data.size(), raw.data);
    return write(socket, &raw, sizeof raw) == sizeof raw || Fail();
  }

  bool IsGone() const override { return isGone; }

 private:
  /** An interface that is only stopped tells another error, and goes on when it is started again. */
  bool Fail() {
    isGone = isGone || errno == ENODEV || errno == ENXIO;
    return false;
  }

  std::atomic<bool> isGone = false;
  int socket;
};

}  // namespace

std::unique_ptr<CanLine> OpenCanLine(const std::string& interface) {
  sockaddr_can address{};
  address.can_family = AF_CAN;
  address.can_ifindex = static_cast<int>(if_nametoindex(interface.c_str()));
  if (address.can_ifindex == 0) return nullptr;  // which would mean every interface
  const int bus = socket(PF_CAN, SOCK_RAW | SOCK_NONBLOCK | SOCK_CLOEXEC, CAN_RAW);
  if (bus < 0) return nullptr;
  if (bind(bus, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0) {
    close(bus);
    return nullptr;
  }
  return std::make_unique<tSocketCanLine>(bus);
}

}  // namespace host
