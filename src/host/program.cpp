#include "host/program.h"

#include <sys/auxv.h>

#include <filesystem>

std::string host::ProgramPath() {
  const auto* startedAs = reinterpret_cast<const char*>(getauxval(AT_EXECFN));
  return std::filesystem::absolute(startedAs ? startedAs : "instrument").lexically_normal();
}
