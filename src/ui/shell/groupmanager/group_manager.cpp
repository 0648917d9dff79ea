#include "ui/shell/groupmanager/group_manager.h"

#include <utility>

#include "kernel/component_server.h"
#include "kernel/host/device_keys.h"
#include "ui/shell/groupmanager/group_manager_call.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/shell/groupmanager/shown_group.h"
#include "ui/shell/keyserver/key_server.h"
#include "ui/toolkit/system.h"

namespace {

constexpr int kHeartbeatMs = 1000;
constexpr tComponent kWatched[] = {tComponent::KeyServer, tComponent::DataStorage,
                                   tComponent::EventGenerator};

}  // namespace

tGroupManager::tGroupManager() {
  for (const tComponent component : kWatched) tComponentServer::Watch(component, Address());
  // The start closes all popups, so it goes before whatever others have to show.
  Post<tGroupManagerCall>(Address(), &tGroupManager::Start);
  tComponentServer::Register(tComponent::GroupManager, {Address(), {1, 0, 0}});
}

void tGroupManager::Run() {
  while (true) {
    mailbox.WaitForMail();
    bool more = true;
    while (more) {
      if (const tRef<tMessage> message = mailbox.GetMail()) {
        Handle(message);
      } else {
        more = IdleStep();
      }
      TellShownGroup();
    }
  }
}

void tGroupManager::Handle(const tRef<tMessage>& message) {
  switch (message->service) {
    case tComponent::GroupManager:
      if (message->code == tPowerOffMessage::kCode) return PowerOff();
      if (message->code == tGroupManagerCall::kCode) message->As<tGroupManagerCall>().run(*this);
      return;
    case tComponent::KeyServer:
      waiting.push_back(message);
      return;
    case tComponent::EventGenerator:
      if (message->code == tTimerMessage::kCode) waiting.push_back(message);
      if (message->code == tPeriodMessage::kCode && started) RequestRedraw(tRedraw::Lazy);
      return;
    case tComponent::ComponentServer:
      if (message->code == tServiceMessage::Located) {
        OnComponent(message->As<tServiceMessage>().component);
      }
      return;
    default:
      return;
  }
}

void tGroupManager::OnComponent(tComponent component) {
  switch (component) {
    case tComponent::KeyServer:
      tKeyServer::RemoveListener(0, Address());
      return tKeyServer::AddListener(0, Address());
    case tComponent::DataStorage:
      return DisplaySettingsChanged();
    case tComponent::EventGenerator:
      return System().StartPeriodicTimer(kHeartbeatMs, Address());
    default:
      return;
  }
}

bool tGroupManager::IdleStep() {
  if (redraw.IsDue(!waiting.empty())) Compose();
  const bool more = !waiting.empty();
  if (more) {
    const tRef<tMessage> first = std::move(waiting.front());
    waiting.pop_front();
    HandleWaiting(*first);
  } else if (redraw.IsStale()) {
    Compose();
  }
  if (keys.WantsPowerOff()) PowerOff();
  return more;
}

void tGroupManager::HandleWaiting(tMessage& message) {
  if (message.service == tComponent::KeyServer) {
    if (message.code == tKeyDownMessage::kCode) {
      keys.OnKeyDown(message.As<tKeyDownMessage>().key);
    } else {
      keys.OnKeyUp(message.As<tKeyUpMessage>().key);
    }
    return;
  }
  const auto timer = timers.TakeDue(message.As<tTimerMessage>().key);
  if (!timer) return;
  switch (*timer) {
    case tShellTimer::Redraw:
      return Compose();
    case tShellTimer::PickBlink:
      return picker.OnBlink();
    default:
      return keys.OnTimer(*timer);
  }
}

void tGroupManager::TellShownGroup() {
  const tWindowRecord* front = popups.Top() ? popups.Top() : pages.InFront();
  SetShownGroup({pages.Mode(), pages.Group(), pages.Count(), pages.CountSelectable(),
                 pages.CountConfigurable(), pages.Selected(), front ? front->key : tWindowKey(),
                 popups.Count()});
}

// ---- where keys go

tWindowRecord* tGroupManager::TargetOf(int code) {
  const bool isArrow = code >= kUpKey && code <= KeyUp(kRightKey);
  const bool isExit = code == kExitKey || code == KeyUp(kExitKey);
  const bool isEnt = code == kEntKey || code == KeyUp(kEntKey);
  for (auto popup = popups.end(); popup != popups.begin();) {
    --popup;
    if (!popup->active) continue;
    if (popup->key.kind == kAlarmWindow && !isEnt && !isExit) continue;
    if (popup->key.kind == kSteeringWindow && !isArrow && !isExit) break;
    return &*popup;
  }
  return pages.InFront();
}

void tGroupManager::Deliver(int code) {
  if (const tWindowRecord* target = TargetOf(code)) target->Send(code);
}

void tGroupManager::Route(int code) { picker.HasKeys() ? picker.OnKey(code) : Deliver(code); }

tRef<tWindow> tGroupManager::ReceiverOf(int code) {
  const tWindowRecord* target = picker.HasKeys() ? nullptr : TargetOf(code);
  return target ? target->window.Window() : nullptr;
}

tWindowRecord* tGroupManager::Find(const tWindow& window) {
  tWindowRecord* page = pages.Find(window);
  return page ? page : popups.Find(window);
}

void GroupManagerMain() {
  tGroupManager manager;
  manager.Run();
}
