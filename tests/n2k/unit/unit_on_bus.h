#pragma once

#include <gtest/gtest.h>

#include "bench/boat/bus_boat.h"
#include "bench/task_bench.h"
#include "n2k/data/catalogue.h"

/** The whole unit, a model without a receiver of its own, on a network that it has forgotten all about
 *  when a test begins. */
class tUnitOnBus : public testing::Test {
 protected:
  tUnitOnBus();

  /** What the function gives when a task asks it. */
  template <class Question>
  static auto Ask(Question question) {
    std::optional<decltype(question())> answer;
    bench::Run([&] { answer = question(); });
    return *answer;
  }
  /** The plain one when there is none. */
  static tN2kDevice Device(std::uint8_t address);
  /** Number and unit as a box shows them; of the unit's own figures without an address. */
  static std::string Shown(const tDataIdent& what, std::uint8_t address = kEverybody);
  /** All texts of the page of gauges with a box for each of these readings of devices. */
  static std::vector<std::string> OnScreen(
      const std::vector<std::pair<tDataIdent, std::uint8_t>>& items);
  /** Puts a card with one file into the slot; without a name, takes it out. */
  static void ChangeCard(const std::string& name = {}, const std::string& bytes = {});
  /** The text of the alarm on top, which the user then acknowledges. */
  static std::string TakeAlarm();

  tCanBus& bus;
};
