#pragma once

#include <span>

#include "core/text/string.h"
#include "dialogs/service/updates/borrowed_port.h"

/** Software on its way out of a serial port. A job never waits: its owner calls Step until it has
 *  ended, and then the port is at its daily work again. It fails when there is no device behind the
 *  port, or the device takes no more. */
class tSerialJob {
 public:
  static constexpr int kStepMs = 50;

  virtual ~tSerialJob() = default;

  void Step();
  /** kHeartbeatEvent, for jobs that go by it. */
  virtual void OnHeartbeat() {}

  bool HasEnded() const { return hasEnded; }
  /** What the user is told; empty while all is well. */
  const tString& Failure() const { return failure; }
  virtual int Percent() const { return 0; }

 protected:
  tSerialJob(int port, int baud) : port(port), baud(baud) {}

  /** Once the job has its port, and whenever no pause holds it. */
  virtual void Work() = 0;

  void Write(std::span<const std::uint8_t> bytes);
  void Write(std::string_view text);
  /** For what is written from now on. */
  void SetBaud(int to);
  /** All that was written is on the wire. */
  bool IsSent() const;
  std::uint8_t TakeReply() { return borrowed->TakeReply(); }
  void Pause(int ms) { pausedUntilMs = Now() + ms; }
  void Finish() { hasEnded = true; }
  void Fail(const tString& why);
  static std::int64_t Now();

 private:
  bool IsLineDead() const;

  const int port;
  int baud;
  std::unique_ptr<tBorrowedPort> borrowed;
  std::int64_t pausedUntilMs = 0;
  std::int64_t sentByMs = 0;  // when a sound line has sent all
  bool hasEnded = false;
  tString failure;
};
