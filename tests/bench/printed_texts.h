#pragma once

#include <gtest/gtest.h>

class tString;

/** So that a failure tells which text a tString should have been, and not where it lies. */
template <>
class testing::internal::FormatForComparison<const char*, tString> {
 public:
  static std::string Format(const char* text) { return PrintToString(std::string_view(text)); }
};
