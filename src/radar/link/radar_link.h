#pragma once

#include <initializer_list>
#include <optional>

#include "radar/link/line_framer.h"
#include "radar/link/scanner_image.h"
#include "radar/link/scanner_status.h"

/** What the link needs of the unit, to be carried out in the order of the calls. */
class tScannerPort {
 public:
  virtual ~tScannerPort() = default;
  virtual void Send(scanner::tBytes bytes) = 0;
  virtual void SetBaudRate(int /*baud*/) {}
  /** services/alarms/alarm_id.h */
  virtual void RaiseAlarm(int /*alarm*/) {}
};

/** The unit's end of the line to one scanner: it switches it, sets its controls, watches it and
 *  gathers its picture. It has no task, clock or lock: its owner brings bytes and time.
 *
 *  A scanner hangs behind an interface module, which holds the unit's line at one rate, or on the
 *  plug itself, and then the port follows its rates. When no module answers a power-on within a
 *  second, but a scanner then does, there is none from then on.
 *
 *  An order is no answer: what the scanner does is told by what is heard of it. */
class tRadarLink {
 public:
  explicit tRadarLink(tScannerPort& port) : port(port) {}

  /** Before anything is heard: the rate at which the line was left, maybe by a power cut. */
  void Resume(int baud);
  void Receive(scanner::tBytes bytes);
  void Tick(int elapsedMs);

  void RequestPowerOn();
  void PowerOff();
  /** Switches off without waiting for an answer: the line is about to go. */
  void HangUp();
  void StartTransmit();
  void StopTransmit();
  /** Forgets who is there, and asks. */
  void RefreshStatus();

  // Sent now, and again whenever the scanner or its picture comes back. Of the range only what has
  // changed.
  void SetLevels(const tRadarLevels& to);
  void SetRange(const tRadarRange& to);
  void SetInstallation(const tRadarInstallation& to);

  tScannerStatus Status() const;
  tRadarState State() const { return status.state; }
  const tScannerModel& Model() const { return status.model; }

  /** Null unless the scanner transmits at the range that was set. */
  tScannerImage* Image();
  /** True once after the image was wiped: what was painted of it is old. */
  bool TakeWiped() { return std::exchange(isWiped, false); }
  /** From the boat, wherever it is in the image. Degrees run clockwise from the right. When the
   *  picture has ended come two turns of blank ones, and then empty ones. */
  tByteArray NextSpoke(int degrees);
  bool HasSpokes() { return Image() || blankSpokes > 0; }

 private:
  // radar_link.cpp
  void Dispatch();
  void OnFrame(scanner::tBytes frame);
  void OnReply(scanner::tBytes message);
  bool OnModuleReply(scanner::tBytes message);
  void OnStatus(scanner::tBytes message);
  void OnWarmUp(int seconds);
  void OnTransmitReply(std::uint8_t code);
  void AskForPower(int waitMs);
  void PowerOn();
  bool IsOff() const { return IsRadarOff(status.state); }
  void KeepOff();
  void Rest();
  void OnTransmitting();
  void DoWithoutModule();
  void LookForModuleAgain();
  void SetScannerBaud(int baud);
  void Supervise(int elapsedMs);
  void Fail(int alarm, tRadarState state);
  void BeginImage();
  void DropImage();
  void WatchPicture();

  // link_commands.cpp
  void Send(std::uint8_t command, std::initializer_list<int> data);
  void Write(scanner::tBytes message);
  void SendModuleBaud(int baud);
  void SendQueries();
  void SendConfiguration();
  void SendSettings();
  void SendLevels();
  void SendRange();
  void SendOffset();
  void SendInstallation();

  tScannerPort& port;
  tLineFramer framer;
  tScannerStatus status;
  bool hasModule = true;

  tRadarLevels levels;
  tRadarRange range;
  tRadarInstallation installation;

  tScannerImage image;
  bool isImageValid = false;
  int openRanges = 0;  // sent, and not answered yet
  bool isWiped = false;
  int blankSpokes = 0;
  int transmitOrder = 0;  // the user's last one, whatever the scanner does

  // Counted by the ticks.
  std::int64_t nowMs = 0;
  std::int64_t byteMs = 0;     // the last of any kind
  std::int64_t heardMs = 0;    // the scanner's last sign of life
  std::int64_t frameMs = 0;    // the last quarter of a picture
  std::int64_t pictureMs = 0;  // the last one that may be shown
  std::int64_t keepAliveMs = 0;
  std::optional<std::int64_t> powerOnMs;        // then it comes on without a module's answer
  std::optional<std::int64_t> workingBaudMs;    // then its line goes over to that rate
  std::optional<std::int64_t> restMs = 0;       // since then no pictures ought to come
  std::optional<std::int64_t> withoutModuleMs;  // since then it is tried
  int warmUpMs = 0;
};
