#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <string>

/** Cuts what arrives on a port into sentences, from a '$' to the line's end. Each '$' begins a new
 *  one, so that a sentence that was cut off does not spoil the next. */
class tSentenceFramer {
 public:
  using tTaker = std::function<void(std::string sentence)>;
  /** Hands on each complete sentence without its line end. */
  void Feed(std::span<const std::uint8_t> bytes, const tTaker& take);
  /** Forgets a sentence that is not complete. */
  void Clear() { held.clear(); }

 private:
  std::string held;  // empty outside a sentence
};
