#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <span>

#include "core/byte_array.h"

/** The flash as the user's data see it: objects with a type and up to 4090 bytes, each at an
 * address of its own, which changes when the flash makes room. */
class tObjectFlash {
 public:
  static constexpr int kLongestObject = 4090;

  virtual ~tObjectFlash() = default;

  /** Hands over every object, in no special order. Once, before anything else. */
  virtual void Scan(const std::function<void(int address, int type, std::span<const std::uint8_t>)>&
                        onObject) = 0;
  /** The new object's address; nothing when there is no room. */
  virtual std::optional<int> Write(int type, std::span<const std::uint8_t> bytes) = 0;
  /** Empty when there is no sound object there. */
  virtual tByteArray Read(int address) = 0;
  virtual void Delete(int address) = 0;
  /** Moves some objects together. `onMoved` answers whether anybody still wants the object. False
   * when there was nothing to do. */
  virtual bool Compact(const std::function<bool(int from, int to)>& onMoved) = 0;
  virtual void EraseAll() = 0;

  virtual bool IsLow() const = 0;
  /** 0 empty to 1 full. */
  virtual float Fill() const = 0;
};
