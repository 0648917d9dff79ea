#pragma once

#include <functional>
#include <utility>

#include "kernel/message.h"

class tGroupManager;

/** A wish, carried out on the GroupManager's task. */
struct tGroupManagerCall : tMessageOf<tComponent::GroupManager, 0> {
  explicit tGroupManagerCall(std::function<void(tGroupManager&)> run) : run(std::move(run)) {}
  const std::function<void(tGroupManager&)> run;
};
