// helm SCRIPT [WORD...]: drives the instrument from a text file. Ends with 1 at the first command that fails.

#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <sstream>

#include "bench/helm/helm.h"
#include "kernel/idle.h"
#include "kernel/task.h"

tWords SplitWords(const std::string& text) {
  std::istringstream stream(text);
  tWords words;
  for (std::string word; stream >> word;) words.push_back(word);
  return words;
}

std::string Joined(const tWords& words, const char* between) {
  std::string text;
  for (const std::string& word : words) text += (text.empty() ? "" : between) + word;
  return text;
}

namespace {

/** A '#' inside a word belongs to it. */
std::string WithoutComment(const std::string& line) {
  return line.substr(0, (' ' + line).find(" #"));
}

/** "$1" is the first word after the script's name, or nothing when there is none. */
tWords WithArguments(const tWords& words, const tWords& arguments) {
  tWords filled;
  for (const std::string& word : words) {
    if (word.size() != 2 || word[0] != '$') {
      filled.push_back(word);
    } else if (const std::size_t index = word[1] - '1'; index < arguments.size()) {
      filled.push_back(arguments[index]);
    }
  }
  return filled;
}

bool RunScript(const char* path, const tWords& arguments) {
  std::ifstream script(path);
  if (!script) {
    std::fprintf(stderr, "helm: cannot read %s\n", path);
    return false;
  }
  int number = 0;
  for (std::string line; std::getline(script, line);) {
    ++number;
    const tWords words = WithArguments(SplitWords(WithoutComment(line)), arguments);
    if (words.empty()) continue;
    try {
      RunCommand(words);
    } catch (const tScriptError& error) {
      std::fprintf(stderr, "%s:%d: %s: %s\n", path, number, words[0].c_str(), error.what());
      return false;
    }
  }
  return true;
}

}  // namespace

int main(int argc, char** argv) {
  if (argc < 2) {
    std::printf(
        "helm SCRIPT [WORD...]\n"
        "Drives the instrument without a window, on a clock of its own, by these commands, one a\n"
        "line; '#' starts a comment, and $1 to $9 are the words:\n");
    PrintCommands();
    return 2;
  }
  TakeLongestRun();
  const bool done = RunScript(argv[1], {argv + 2, argv + argc});
  const tLongestRun longest = TakeLongestRun();
  std::printf("longest run without a safe point: %d us (%s)\n", longest.microseconds,
              longest.task.c_str());
  constexpr int kTooLongUs = 5000;
  if (longest.microseconds > kTooLongUs) std::printf("%s", longest.stack.c_str());
  std::fflush(stdout);
  StopKernel();
  CleanUp();
  std::_Exit(done ? 0 : 1);
}
