#include "storage/flash_task.h"

#include "kernel/component_server.h"
#include "kernel/mailbox.h"
#include "kernel/tick.h"
#include "storage/flash_jobs.h"
#include "storage/volume_manager.h"

namespace {

constexpr int kCheckEveryMs = 1000;
using tMediaCheckMessage = tMessageOf<tComponent::Flash, 0>;

void PassOn(const tRef<tMessage>& message) {
  AddFlashJob([message] {
    const auto& request = message->As<tFlashRequest>();
    Post<tFlashReply>(request.replyTo, request.work());
  });
}

}  // namespace

void FlashMain() {
  tMailbox mailbox;
  VolumeManager().MediaCheck();  // who finds the service finds its files
  tComponentServer::Register(tComponent::Flash, {mailbox.Address(), {2, 0, 0}});
  AddTickDuty(MediaCheck, kCheckEveryMs, [to = mailbox.Address()](int) {
    if (MailCount(to) == 0) Post<tMediaCheckMessage>(to);
  });
  for (;;) {
    mailbox.WaitForMail();
    const auto message = mailbox.GetMail();
    if (!message || message->service != tComponent::Flash) continue;
    if (message->code == tMediaCheckMessage::kCode) VolumeManager().MediaCheck();
    if (message->code == tFlashRequest::kCode) PassOn(message);
  }
}
