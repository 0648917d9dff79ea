#pragma once

#include <initializer_list>
#include <stdexcept>
#include <string>
#include <vector>

/** What goes wrong in a script ends it with one of these. */
struct tScriptError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

using tWords = std::vector<std::string>;

tWords SplitWords(const std::string& text);
std::string Joined(const tWords& words, const char* between = " ");
/** A whole number from 0 on; anything else ends the script. */
int Number(const std::string& word);
/** The same for one with decimals, in a range. */
double Decimal(const std::string& word, double least, double most);

struct tCommand {
  const char* name;
  /** What follows the name. "[WORD]" may be left out; it and "WORD..." stand for any number. */
  const char* words;
  const char* help;
  /** Gets the words after the name. It is no task: bench::Run and bench::Wait reach the unit. */
  void (*run)(const tWords& words);
  bool beforeStart = false;  // works before "start", too
};

/** Adds commands. An area puts its own into a source of this folder, at file level:
 *
 *      const tCommands kCommands{{"depth", "FEET", "what the sonar finds", SetDepth}};
 */
struct tCommands {
  tCommands(std::initializer_list<tCommand> commands);
};

bool HasStarted();
/** The folder that stands for the program's own; it is there after this call. */
std::string UnitFolder();

/** Runs one line of a script. */
void RunCommand(const tWords& words);
void PrintCommands();
/** Removes the folder that stood for the program's own, unless the script named one. */
void CleanUp();
