#pragma once

#include <functional>
#include <utility>
#include <vector>

/** How a lower area tells upper ones what has happened, without knowing them. Listeners enter
 *  themselves before the tasks start, stay for good and are told in that order, on the teller's task.
 *
 *      tNews<int>& WaypointGone();                           // in the lower area
 *      WaypointGone().Listen([](int waypoint) { ... });      // in any number of upper ones
 *      WaypointGone().Tell(17);
 */
template <class... tFacts>
class tNews {
 public:
  using tListener = std::function<void(tFacts...)>;

  void Listen(tListener listener) { listeners.push_back(std::move(listener)); }
  void Tell(tFacts... facts) const {
    for (const tListener& listener : listeners) listener(facts...);
  }
  /** For tests, whose listeners do not live as long as the program. */
  void Forget() { listeners.clear(); }

 private:
  std::vector<tListener> listeners;
};
