#pragma once

#include <stdexcept>
#include <string>
#include <vector>

/** What goes wrong in a script ends it with one of these. */
struct tScriptError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

using tWords = std::vector<std::string>;

tWords SplitWords(const std::string& text);

/** Runs one line of a script. */
void RunCommand(const tWords& words);
void PrintCommands();
/** Removes the folder that stood for the program's own, unless the script named one. */
void CleanUp();
