#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <utility>

#include "kernel/mutex.h"

/** Set when a search is to end early. */
using tAbortFlag = std::atomic<bool>;

/** Has the `DataSearch` task do something, after all that it was given before. False when the task is
 *  not there yet, or cannot take more. */
bool PostSearchWork(std::function<void()> work);

/** What a tSearchSlot is, whatever its answer. */
class tSearchSlotBase {
 public:
  /** An answer is still to come. */
  bool IsBusy() const;
  /** Ends the search early, but waits for what it may still answer. */
  void Hurry();

 protected:
  /** Stands for one request. */
  using tTicket = std::shared_ptr<tAbortFlag>;

  explicit tSearchSlotBase(int event) : event(event) {}
  /** Under the mutex: the request before stops, and what it answers is dropped. */
  void WaitFor(tTicket next);
  void Tell() const;

  /** Nothing else is taken under it. */
  mutable tMutex mutex{tLockRank::Service};
  tTicket awaited;

 private:
  const int event;
};

/** Where the answers to one kind of request arrive; its event tells the windows. Only the newest
 *  request counts: older ones stop where they can, and are never answered. For any task, and nothing
 *  here waits for a search. */
template <class tAnswer>
class tSearchSlot : public tSearchSlotBase {
 public:
  /** What a search is given. */
  struct tRequest {
    const tAbortFlag& abort;
    /** For what it has found so far. */
    std::function<void(tAnswer)> report;
  };
  /** Nothing for no answer. */
  using tSearch = std::function<std::optional<tAnswer>(const tRequest&)>;

  explicit tSearchSlot(int event) : tSearchSlotBase(event) {}

  /** The answer, once. Nothing when the event was for somebody else. */
  std::optional<tAnswer> Take() {
    const std::lock_guard lock(mutex);
    return std::exchange(answer, std::nullopt);
  }
  /** Stops the search, and forgets an answer that was not taken. */
  void Cancel() { Replace(nullptr); }

  // ---- for tSearchBridge
  /** False when no answer will come. */
  bool Ask(tSearch search) {
    const tTicket ticket = std::make_shared<tAbortFlag>(false);
    Replace(ticket);
    const bool isPosted = PostSearchWork([this, ticket, search = std::move(search)] {
      const auto report = [&](tAnswer found) { Deliver(ticket, std::move(found), false); };
      if (IsAwaited(ticket)) Deliver(ticket, search({*ticket, report}), true);
    });
    if (!isPosted) Deliver(ticket, std::nullopt, true);
    return isPosted;
  }
  /** News of work that nobody can take back. */
  void Put(tAnswer news) { Deliver(nullptr, std::move(news), true); }

 private:
  void Replace(tTicket next) {
    const std::lock_guard lock(mutex);
    WaitFor(std::move(next));
    answer.reset();
  }
  bool IsAwaited(const tTicket& ticket) const {
    const std::lock_guard lock(mutex);
    return awaited == ticket;
  }
  void Deliver(const tTicket& ticket, std::optional<tAnswer> found, bool isLast) {
    {
      const std::lock_guard lock(mutex);
      if (awaited != ticket) return;
      if (isLast) awaited = nullptr;
      if (!found) return;
      answer = std::move(found);
    }
    Tell();
  }

  std::optional<tAnswer> answer;
};
