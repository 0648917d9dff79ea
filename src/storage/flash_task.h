#pragma once

#include <functional>

#include "kernel/message.h"

/** Something that the `FlashProgrammer` task shall do for a sender who waits for the result. */
struct tFlashRequest : tRequestOf<tComponent::Flash, 10000> {
  explicit tFlashRequest(std::function<int()> work) : work(std::move(work)) {}
  const std::function<int()> work;
};
struct tFlashReply : tMessageOf<tComponent::Flash, 5> {
  explicit tFlashReply(int result) : result(result) {}
  const int result;
};

/** Entry of the `Flash` task, which speaks for the drives: it looks after the media and passes on
 *  what is asked of them. */
void FlashMain();
