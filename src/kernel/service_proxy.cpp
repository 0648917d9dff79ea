#include "kernel/service_proxy.h"

tServiceProxy::tServiceProxy(tComponent service)
    : service(service), target(tComponentServer::Lookup(service).address) {}

int tServiceProxy::Transact(const tRef<tRequestMessage>& request, int replyCode,
                            tRef<tMessage>& reply, int timeoutMs) {
  if (!replies) replies = MakeRef<tMailbox>();
  if (!replies || !request) return kNoReplyAddress;
  request->replyTo = replies->Address();
  int result = Send(target, request, timeoutMs);
  if (result == kDone) {
    reply = replies->GetMail();
    if (!reply) {
      result = kNothingQueued;
    } else if (reply->service != service || reply->code != replyCode) {
      result = kWrongReply;
    }
  }
  if (result != kDone) replies->Reset();
  return result;
}
