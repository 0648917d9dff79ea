#pragma once

#include <initializer_list>
#include <vector>

/** Keys (tWindowCode) by which the service department gets to what users should not stumble on. */
class tKeySequence {
 public:
  tKeySequence(std::initializer_list<int> keys) : keys(keys) {}

  /** A wrong key begins it again. */
  bool IsCompletedBy(int key) {
    if (key != keys[count]) Restart();
    if (key == keys[count]) ++count;
    if (count < keys.size()) return false;
    Restart();
    return true;
  }
  void Restart() { count = 0; }

 private:
  const std::vector<int> keys;
  std::size_t count = 0;
};
