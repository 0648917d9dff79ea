#include "core/assert_failed.h"

#include <fstream>
#include <iostream>
#include <sstream>

#include "host/stack.h"

void AssertFailed(const char* file, int line, const char* expression, const char* text) {
  constexpr std::size_t kLongestStack = 4095;
  constexpr char kFirstCaller[] = "ThreadStart";  // of every task

  std::string stack = host::CallStack().substr(0, kLongestStack);
  const std::size_t end = stack.find(kFirstCaller);
  if (end != std::string::npos) stack.resize(end + sizeof kFirstCaller - 1);

  std::ostringstream report;
  report << "Assert failed\nFile " << file << ", Line " << line << "\nassert(" << expression
         << ")\n";
  if (text) report << text << '\n';
  report << stack;
  std::ofstream("Crash.txt") << report.str();
  std::cerr << report.str() << std::endl;
}
