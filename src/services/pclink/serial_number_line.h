#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/** The unit's answer to what a PC says of its serial number: ",12" asks for it, ",13," and a number
 *  gives it another. Empty when the line says neither. */
std::string AnswerSerialNumberLine(std::string_view line, std::uint64_t& serialNumber);
