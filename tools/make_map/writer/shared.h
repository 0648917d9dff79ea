#pragma once

#include <memory>

namespace mapmaker {

/** What few records have, or many have in common, takes no room in the others. Never changed: who
 *  wants it otherwise puts another in its place. */
template <class T>
class tShared {
 public:
  tShared() = default;
  tShared(T value) : value(std::make_shared<const T>(std::move(value))) {}

  const T& operator*() const {
    static const T nothing{};
    return value ? *value : nothing;
  }
  const T* operator->() const { return &**this; }

 private:
  std::shared_ptr<const T> value;
};

}  // namespace mapmaker
