#include "instrument/start_up.h"

#include "userdata/storage_tasks.h"

namespace {

constexpr void (*kAreas[])() = {
    StartUserData,
};

}  // namespace

void PrepareUnit() {
  for (const auto start : kAreas) start();
}
