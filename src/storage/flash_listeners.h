#pragma once

#include <array>

#include "kernel/mailbox.h"
#include "kernel/subscriber_list.h"

/** What the `Flash` service tells those who asked for it, each with the number he gave. */
enum class tFlashNews {
  Files = 14,          // the list of files is another one
  VolumeMounted = 20,  // a medium was put in, or has a new label
  VolumeRemoved = 23,
};
struct tFlashNotice : tMessage {
  tFlashNotice(tFlashNews news, int32_t tag, int volume)
      : tMessage(tComponent::Flash, static_cast<int>(news)), tag(tag), volume(volume) {}
  int32_t tag;
  int volume;  // -1 for news of files
};

/** Up to ten listeners for each kind of news. For any task. */
class tFlashListeners {
 public:
  void Add(tFlashNews news, int32_t tag, const tMailAddress& mailbox);
  void Remove(tFlashNews news, int32_t tag, const tMailAddress& mailbox);
  void Tell(tFlashNews news, int volume = -1);

 private:
  tSubscriberList& ListOf(tFlashNews news);

  static constexpr int kMostListeners = 10;
  // Guarded by the kernel lock.
  tSubscriberList files{kMostListeners}, mounted{kMostListeners}, removed{kMostListeners};
};
