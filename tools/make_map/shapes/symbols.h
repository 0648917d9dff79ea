#pragma once

#include <string_view>

#include "make_map/writer/definition.h"

namespace mapmaker {

/** A round dot with a dark rim. */
tSymbol DotSymbol(int diameter, int colour);

/** A small sign in that colour with one of the pictures of symbols.cpp. */
tSymbol SignSymbol(std::string_view picture, int colour);

}  // namespace mapmaker
