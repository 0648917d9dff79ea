#include "kernel/component_server.h"

#include <algorithm>
#include <vector>

#include "core/kernel_lock.h"
#include "kernel/mailbox.h"
#include "kernel/subscriber_list.h"

namespace {

/** Every service with its registrations, the newest first. The kernel lock guards it, since
 *  interrupts look services up too. */
struct tDirectory {
  std::array<std::vector<tServiceLocation>, kComponents> locations;
  tSubscriberList watchers{50};

  std::vector<tServiceLocation>& Of(tComponent component) {
    return locations.at(static_cast<unsigned>(component));
  }
};

tDirectory& Directory() {
  static auto& directory = *new tDirectory;
  return directory;
}

void Tell(const tMailAddress& subscriber, tComponent component, const tServiceLocation& location) {
  Post<tServiceMessage>(subscriber, tServiceMessage::Located, component, location);
}

}  // namespace

void tComponentServer::Register(tComponent component, const tServiceLocation& location) {
  tKernelLock lock;
  tDirectory& directory = Directory();
  auto& known = directory.Of(component);
  if (std::ranges::find(known, location.address, &tServiceLocation::address) != known.end()) return;
  known.insert(known.begin(), location);
  for (const auto& watcher : directory.watchers) {
    if (watcher.key == static_cast<int>(component)) Tell(watcher.address, component, location);
  }
}

void tComponentServer::Watch(tComponent component, const tMailAddress& subscriber) {
  tKernelLock lock;
  tDirectory& directory = Directory();
  directory.watchers.Add(static_cast<int>(component), subscriber);
  const auto& known = directory.Of(component);
  if (!known.empty()) Tell(subscriber, component, known.front());
}

tServiceLocation tComponentServer::Lookup(tComponent component) {
  tKernelLock lock;
  tDirectory& directory = Directory();
  const auto& known = directory.Of(component);
  return known.empty() ? tServiceLocation{} : known.front();
}

void ComponentServerMain() {
  tMailbox mailbox;
  tComponentServer::Register(tComponent::ComponentServer, {mailbox.Address(), {1, 0, 0}});
  for (;;) {
    mailbox.WaitForMail();
    mailbox.GetMail();  // nobody asks it anything: the directory is called directly
  }
}
