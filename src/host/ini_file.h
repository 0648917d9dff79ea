#pragma once

#include <optional>
#include <string>

namespace host {

/** The text file next to the program: "[SECTION]" lines, "key=value" lines below them. Names match
 *  in any letter case. */
std::optional<std::string> ReadIni(const std::string& file, const std::string& section,
                                   const std::string& key);
/** As above, for whole numbers; nothing when the text is none. */
std::optional<int> ReadIniNumber(const std::string& file, const std::string& section,
                                 const std::string& key);

/** Sets one value and keeps every other line. The file is replaced in one step, so a crash leaves
 *  the old one. False when it cannot be written, or the old one not be read. */
bool WriteIni(const std::string& file, const std::string& section, const std::string& key,
              const std::string& value);

}  // namespace host
