#pragma once

#include <optional>
#include <string>

/** The device, card or folder that the ".ini" file names for a plug. */
std::optional<std::string> PluggedIn(const std::string& kind, const std::string& plug);

/** Says in the terminal and in the trace that it does not open, once for each name however often it is
 *  tried. Without a reason right after the PC's call has failed. */
void TellUnopened(const std::string& name, std::string reason = {});
