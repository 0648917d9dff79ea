#include "host/parallel_port.h"

#include <fcntl.h>
#include <linux/ppdev.h>
#include <sys/ioctl.h>
#include <sys/stat.h>
#include <sys/sysmacros.h>
#include <unistd.h>

namespace host {
namespace {

constexpr unsigned kParallelPorts = 99;  // the system's number for devices of this kind

class tPort : public tPortLines {
 public:
  explicit tPort(const std::string& path) : handle(open(path.c_str(), O_RDWR | O_CLOEXEC)) {
    isMine = handle >= 0 && ioctl(handle, PPEXCL) == 0 && ioctl(handle, PPCLAIM) == 0;
  }
  ~tPort() override {
    if (isMine) ioctl(handle, PPRELEASE);
    if (handle >= 0) close(handle);
  }
  bool IsMine() const { return isMine; }
  void Write(uint8_t lines) override { ioctl(handle, PPWDATA, &lines); }
  uint8_t Read() override {
    uint8_t lines = 0;
    ioctl(handle, PPRSTATUS, &lines);
    return lines;
  }

 private:
  const int handle;
  bool isMine;
};

}  // namespace

bool IsParallelPort(const std::string& path) {
  struct stat status;
  return stat(path.c_str(), &status) == 0 && S_ISCHR(status.st_mode) &&
         major(status.st_rdev) == kParallelPorts;
}

std::unique_ptr<tPortLines> OpenParallelPort(const std::string& path) {
  auto port = std::make_unique<tPort>(path);
  if (!port->IsMine()) return nullptr;
  return port;
}

}  // namespace host
