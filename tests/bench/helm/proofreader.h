#pragma once

#include <set>
#include <string>

class tString;
class tWindow;

/** Notices texts that have no translation, and in the windows that it is given those that are
 *  shortened, broken within a word, clipped, or run into another text or a control. */
namespace proofreader {

/** Has the window draw itself, with every page that it holds and every item of its lists. On the
 *  GroupManager's task. */
void Read(tWindow& window);
/** Has it draw its help, which is to be this text and whole, and may lie over others. */
void ReadHelp(tWindow& window, const tString& help);

/** All since the unit has started, one line for each. */
const std::set<std::string>& Faults();

}  // namespace proofreader
