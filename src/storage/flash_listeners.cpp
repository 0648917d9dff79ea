#include "storage/flash_listeners.h"

#include "core/kernel_lock.h"

tSubscriberList& tFlashListeners::ListOf(tFlashNews news) {
  return news == tFlashNews::Files ? files : news == tFlashNews::VolumeMounted ? mounted : removed;
}

void tFlashListeners::Add(tFlashNews news, int32_t tag, const tMailAddress& mailbox) {
  tKernelLock lock;
  ListOf(news).Add(tag, mailbox);
}

void tFlashListeners::Remove(tFlashNews news, int32_t tag, const tMailAddress& mailbox) {
  tKernelLock lock;
  ListOf(news).Remove(tag, mailbox);
}

void tFlashListeners::Tell(tFlashNews news, int volume) {
  const tSubscriberList listeners = [&] {
    tKernelLock lock;
    return ListOf(news);
  }();
  for (const auto& listener : listeners)
    Post<tFlashNotice>(listener.address, news, listener.key, volume);
}
