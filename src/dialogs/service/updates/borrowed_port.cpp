#include "dialogs/service/updates/borrowed_port.h"

#include "kernel/host/serial_ports.h"
#include "nav/serial/serial_server.h"
#include "services/pclink/pc_link.h"

namespace {

std::atomic<bool> isAnyBorrowed = false;

}  // namespace

std::unique_ptr<tBorrowedPort> tBorrowedPort::Borrow(int port, int baud) {
  if (isAnyBorrowed.exchange(true)) return nullptr;
  return std::unique_ptr<tBorrowedPort>(new tBorrowedPort(port, baud));
}

tBorrowedPort::tBorrowedPort(int port, int baud) : port(port) {
  tSerialServer& server = SerialServer();
  server.receiver.LockBaud(true);
  port == kReceiverPort ? server.receiver.Close() : server.SetNmeaOutputHold(true);
  tSerialPorts::Close(port);
  tSerialPorts::Open(port, baud, [this](auto bytes) { lastReply = bytes.back(); });
}

tBorrowedPort::~tBorrowedPort() {
  tSerialPorts::Close(port);
  tSerialServer& server = SerialServer();
  server.receiver.LockBaud(false);
  server.SetNmeaOutputHold(false);
  server.ApplyPortSettings(kSerialPortSettings.Load());
  if (PcLink().HasPort(port)) PcLink().Open(port);
  isAnyBorrowed = false;
}
