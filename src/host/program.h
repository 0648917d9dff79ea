#pragma once

#include <functional>
#include <string>

namespace host {

/** The program's own folder, and the name it was started with: a link's own, wherever that lies. */
std::string ProgramPath();

/** False when this user runs the program under that path already. It counts until the program ends. */
[[nodiscard]] bool BeTheOnlyOne(const std::string& path);

/** Ctrl+C, `kill`, a terminal that closes and the end of the session call this, on a thread of its
 *  own, where they would end the program; the next time they do end it. Before other threads start. */
void WhenToldToEnd(std::function<void()> onTold);

}  // namespace host
