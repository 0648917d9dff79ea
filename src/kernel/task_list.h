#pragma once

class tTask;

/** Tasks in the order of their priority, equals first come, first served. A task stands in one list
 *  at a time. Guarded by the kernel lock. */
class tTaskList {
 public:
  tTask* First() const { return first; }
  void Insert(tTask* task);
  void Remove(tTask* task);
  /** Null when empty. */
  tTask* TakeFirst();

 private:
  tTask* first = nullptr;
};
