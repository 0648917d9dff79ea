#pragma once

#include <functional>

#include "n2k/devices/reprogramming.h"

/** The unit's part in updates of software over the network, in either role. For any task; the screen
 *  that updates other devices goes about it so:
 *
 *      auto& updates = N2kSoftwareUpdates();
 *      updates.Watch([screen](const tImageStatus& status) { screen->OnDeviceStatus(status); });
 *      updates.BeginSending(offer.modelNumber, file);
 *      N2kSend(offer.Message());
 *      ...  // Ready: QueuePackets(next, status.Packets()); a packet request: SendPacket(status.value)
 *      updates.EndSending();
 *      updates.Watch({}); */
class tSoftwareUpdates {
 public:
  explicit tSoftwareUpdates(tN2kStack& stack) : sender(stack), receiver(stack) {}

  /** The watcher is called on the NMEA 2000 task with no lock held, perhaps once more after it has
   *  been taken away: it owns what it uses. Without one, the first word of a device that somebody else
   *  updates raises an alarm, and an offer for this unit brings up the page that shows transfers. */
  using tWatcher = std::function<void(const tImageStatus&)>;
  void Watch(tWatcher watcher);

  /** Devices that fall silent meanwhile are not taken for lost. */
  void BeginSending(std::uint16_t modelNumber, tImage image);
  void EndSending();
  bool IsSending() const;
  bool SendPacket(int packet);
  void QueuePackets(int first, int count);

  /** Of this unit's own new software. Sensors are not listened to while it comes. */
  tImageReceiver::tProgress Received() const;
  bool IsReceiving() const;
  /** The screen has switched the demo mode off; this is what it becomes when a transfer to this unit
   *  has ended. */
  void KeepDemoMode(bool on);

  // ---- for the NMEA 2000 task, with no lock held
  void OnMessage(const tN2kMessage& message);
  /** Every 100 ms. */
  void Step();
  /** Looks on the cards for something newer than what a device says that it has. */
  void LookForUpdate(const tN2kMessage& makersInformation) const;
  /** All devices have been asked: with a find, that is enough. */
  void OnRollCallComplete();

 private:
  /** Runs a step of the receiver, and shows the user what has come of it. */
  void Receive(const std::function<void()>& step);
  void OnStatus(const tImageStatus& status);

  // Guarded by BusData().
  tImageSender sender;
  tImageReceiver receiver;
  tWatcher watcher;
  std::optional<bool> keptDemoMode;

  bool hasWarned = false;
  bool looksForUpdates = true;
};
