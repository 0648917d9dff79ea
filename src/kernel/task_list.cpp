#include "kernel/task_list.h"

#include <utility>

#include "kernel/scheduler.h"

void tTaskList::Insert(tTask* task) {
  tTask** place = &first;
  while (*place && (*place)->priority >= task->priority) place = &(*place)->next;
  task->next = std::exchange(*place, task);
}

void tTaskList::Remove(tTask* task) {
  tTask** place = &first;
  while (*place != task) place = &(*place)->next;
  *place = std::exchange(task->next, nullptr);
}

tTask* tTaskList::TakeFirst() {
  tTask* task = first;
  if (task) first = std::exchange(task->next, nullptr);
  return task;
}
