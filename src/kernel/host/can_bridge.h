#pragma once

#include <cstdint>
#include <functional>

#include "host/can_line.h"

/** The channel through which the NMEA 2000 stack reaches its bus. The order of a start: Init, Open,
 *  SetOutputControl, SetAccept, SetBusParams; then frames flow. What arrives waits in a ring of 255
 *  frames for the one task that reads; when it is full the newest are dropped. */

enum class tCanStatus : std::int16_t {
  Ok = 0,
  BadParameter = -1,
  NoMessage = -2,
  AlreadyOpen = -3,
  NotInitialised = -8,
  /** Also: the bus does not run, or the output is silent. */
  InvalidHandle = -10,
  NotPossible = -12,
  SendBufferFull = -13,
};

/** The only channel's handle. */
constexpr int kCanHandle = 0;

enum class tCanIds : int { Standard = 0, Extended = 0x10 };
enum class tCanOutput : int { Silent = 1, Normal = 4 };
/** Which half of which filter is set: frames pass when (id & mask) == (code & mask). */
enum class tCanAccept : int {
  StandardCode = 3,
  StandardMask = 4,
  ExtendedCode = 5,
  ExtendedMask = 6,
};
/** The rate of NMEA 2000, the only named one that the plug knows. */
constexpr int kCan250Kbit = -3;

struct tCanTiming {
  int segment1 = 4;
  int segment2 = 3;
  int jumpWidth = 1;
  int samples = 1;
  int syncMode = 1;
};

tCanStatus CanBridgeInit();
/** On success `handle` is kCanHandle. Fails when the PC has no adapter. */
tCanStatus CanBridgeOpen(tCanIds ids, int& handle);
tCanStatus CanBridgeClose(int handle);
tCanStatus CanBridgeSetOutputControl(int handle, tCanOutput output);
tCanStatus CanBridgeSetAccept(int handle, tCanAccept part, std::uint32_t value);
/** Starts the bus. `frequency` is kCan250Kbit, or in hertz with a timing that is checked; the PC's
 *  owner has set the adapter's real rate. */
tCanStatus CanBridgeSetBusParams(int handle, int frequency, const tCanTiming& timing = {});
tCanStatus CanBridgeWrite(int handle, const tCanFrame& frame);
tCanStatus CanBridgeRead(int handle, tCanFrame& frame);

/** While the unit has no bus of its own and is the client of another unit's, frames go to `send`;
 *  `step` runs for every frame received, inside the timer interrupt. Empty functions end it. */
void SetCanBridgeClient(std::function<tCanStatus(const tCanFrame&)> send,
                        std::function<void()> step);
