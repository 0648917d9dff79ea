#pragma once

#include <map>
#include <string>

#include "radar_log/seascape.h"

/** A scanner at the far end of a serial line. It shares no code with the unit's link, so that each
 *  checks the other. Its owner carries the bytes both ways and lets time pass. */
class tSimulatedScanner {
 public:
  struct tKind {
    bool hasModule = true;
    int model = 10;
    int warmUpSeconds = 3;
    /** So many turns come again and again, which costs next to no time; 0: each is new. */
    int turnsInLoop = 0;
  };
  enum tState { Off, Waking, Warming, Standby, Transmitting };

  tSimulatedScanner(const tKind& kind, tSeascape sea) : kind(kind), sea(std::move(sea)) {}

  void Hear(const std::string& bytes);
  /** What it sends in this time, as fast as its line goes. */
  std::string Run(int ms);
  void ReportError(char code) { Say('&', 'e', {code}); }

  tState State() const { return state; }
  double Seconds() const { return nowMs / 1000.0; }
  /** Of the line to the unit. */
  int Baud() const { return kind.hasModule ? 230400 : scannerBaud; }
  /** Both ends have confirmed the fast rate. */
  bool IsFast() const { return isFast; }
  /** The data that a command last came with, as one number with the first byte highest; -1 if it has
   *  never come. */
  long long Control(unsigned char command) const;
  int RangeMetres() const { return rangeMetres; }
  /** A quarter of what it sees now: 0 to 3, clockwise from the top right. */
  std::string Frame(int quadrant) const;

  /** Its fuse has blown; a module goes on answering. */
  bool isDead = false;

 private:
  void Say(char lead, unsigned char command, const std::string& data);
  void ObeyAsModule(unsigned char command, const std::string& data);
  void Obey(unsigned char command, const std::string& data);
  void Work();
  std::string NextFrame();
  int Echo(const tSeaView& view, double right, double up) const;

  const tKind kind;
  const tSeascape sea;
  tState state = Off;
  int scannerBaud = 115200, moduleBaud = 0;
  int nextBaud = 0;  // when all is sent
  bool isFast = false;
  int rangeMetres = 1852;
  std::map<unsigned char, long long> controls;

  std::string heard, toSend;
  int nowMs = 0, dueMs = 0;
  int secondsToWarm = 0;
  int quadrant = 0;
  int framesSent = 0;
  std::map<int, std::string> loop;  // as the controls stand
};
