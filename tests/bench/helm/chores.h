#pragma once

#include <map>
#include <string>

/** A busy user. With each of his numbered chores he stores a waypoint, changes a setting, sometimes
 *  makes a route, and deletes the oldest of them. A chore may be done twice. For a task. */
class tChores {
 public:
  /** Finds what the unit has of them, and deletes routes that have not got their name yet. */
  tChores();

  /** From 1 on. False when the unit refuses something. */
  [[nodiscard]] bool Do(int chore);
  /** What is missing of the chores up to `done`, but for what those up to `begun` have deleted. */
  std::string Missing(int done, int begun) const;

 private:
  bool MakeRoute(int chore);
  bool HasRoute(int chore) const;

  std::map<int, int> waypoints, routes;  // their ids by their chores
};
