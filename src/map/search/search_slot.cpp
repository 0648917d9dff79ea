#include "map/search/search_slot.h"

#include "ui/toolkit/system.h"

bool tSearchSlotBase::IsBusy() const {
  const std::lock_guard lock(mutex);
  return awaited != nullptr;
}

void tSearchSlotBase::Hurry() {
  const std::lock_guard lock(mutex);
  if (awaited) *awaited = true;
}

void tSearchSlotBase::WaitFor(tTicket next) {
  Hurry();
  awaited = std::move(next);
}

void tSearchSlotBase::Tell() const { System().PostEvent(event); }
