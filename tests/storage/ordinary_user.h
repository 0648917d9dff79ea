#pragma once

#include <sys/fsuid.h>
#include <unistd.h>

/** For a scope the rights of files hold for this thread, even when root runs the tests. */
class tOrdinaryUser {
 public:
  tOrdinaryUser() { setfsuid(kNobody); }
  ~tOrdinaryUser() { setfsuid(geteuid()); }
  tOrdinaryUser(const tOrdinaryUser&) = delete;

 private:
  static constexpr uid_t kNobody = 65534;
};
