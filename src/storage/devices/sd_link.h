#pragma once

#include "storage/devices/card_result.h"
#include "storage/devices/sd_controller.h"

/** Sends commands to a card through the controller and tells how the card took them. */
class tSdLink {
 public:
  using tResponse = tSdController::tResponse;

  explicit tSdLink(tSdController& controller) : controller(controller) {}

  /** The nearest clock that the controller can make. */
  void SetClock(int hz);
  int ClockHz() const { return clockHz; }

  /** One try. `waitBusy` waits until the card lets go of its data line. */
  tCardResult SendCommand(uint8_t command, uint32_t argument, tResponse response,
                          bool waitBusy = false);
  /** Up to 21 tries. */
  tCardResult Command(uint8_t command, uint32_t argument, tResponse response,
                      bool waitBusy = false);
  /** The same for a command that answers with the card's status, whose errors count too. */
  tCardResult CommandWithStatus(uint8_t command, uint32_t argument, bool waitBusy = false);

  uint32_t Response() { return controller.Response()[0]; }

 private:
  tSdController& controller;
  int clockHz = 300'000;
};

/** What the error bits of a card's status mean. */
tCardResult StatusToError(uint32_t status);
