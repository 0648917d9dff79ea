#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <map>

#include "bench/helm/helm.h"
#include "bench/helm/ports.h"

namespace {

std::map<std::string, tCommand>& Commands() {
  static std::map<std::string, tCommand> commands;
  return commands;
}

bool Takes(const tCommand& command, std::size_t count) {
  std::size_t needed = 0;
  bool takesMore = false;
  for (const std::string& word : SplitWords(command.words)) {
    if (!word.starts_with('[')) ++needed;
    takesMore = takesMore || word.starts_with('[') || word.ends_with("...");
  }
  return takesMore ? count >= needed : count == needed;
}

}  // namespace

tCommands::tCommands(std::initializer_list<tCommand> commands) {
  for (const tCommand& command : commands) {
    if (Commands().emplace(command.name, command).second) continue;
    std::fprintf(stderr, "helm: two commands are called %s\n", command.name);
    std::abort();
  }
}

int Number(const std::string& word) {
  int value = 0;
  const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
  if (error != std::errc() || end != word.data() + word.size() || value < 0) {
    throw tScriptError("not a number: " + word);
  }
  return value;
}

double Decimal(const std::string& word, double least, double most) {
  double value = 0;
  const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
  if (error != std::errc() || end != word.data() + word.size() ||
      !(value >= least && value <= most)) {
    throw tScriptError("not a number that will do: " + word);
  }
  return value;
}

void PrintCommands() {
  for (const auto& [name, command] : Commands()) {
    std::printf("  %-8s %-16s  %s\n", command.name, command.words, command.help);
  }
}

void RunCommand(const tWords& words) {
  const auto found = Commands().find(words[0]);
  if (found == Commands().end()) throw tScriptError("no such command");
  const tCommand& command = found->second;
  const tWords rest(words.begin() + 1, words.end());
  if (!Takes(command, rest.size())) throw tScriptError(std::string("wants ") + command.words);
  if (!command.beforeStart && !HasStarted()) throw tScriptError("the instrument has not started");
  SavePorts();  // before a "save" starts a file
  command.run(rest);
  SavePorts();
}
