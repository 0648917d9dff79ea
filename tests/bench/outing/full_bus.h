#pragma once

#include "bench/boat/twin_engine_boat.h"

/** The boat with two engines, and so many talkative sensors beside them that its bus can carry no
 *  more: 50 devices, 1,900 frames a second. Ten times a second one of them asks the unit for
 *  something that it has not, so that the refusals tell whether it hears all. */
class tFullBus : public tTwinEngineBoat {
 public:
  explicit tFullBus(tCanBus& bus);

  /** Every 10 ms, under the kernel lock. */
  void Talk();

  struct tQuestions {
    int asked = 0;
    int answered = 0;
  };
  tQuestions Questions() const { return questions; }

 private:
  tCanBus& bus;
  std::vector<tCanFrame> chatter;
  std::size_t next = 0;
  int polls = 0;
  tQuestions questions;
};
