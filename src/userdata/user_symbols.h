#pragma once

#include <string_view>

/** The symbols of waypoints and icons. Their codes are icon numbers. */
constexpr int kFirstUserSymbol = 10000;
constexpr int kLastUserSymbol = 10082;
/** Of the points that routes make for themselves; the user is not offered these. */
constexpr int kMapObjectSymbol = 10042, kRoutePointSymbol = 10043;
/** Draws nothing. */
constexpr int kNoUserSymbol = 20000;

/** What is drawn for a stored code, of which 0 stands for the first. */
constexpr int ShownSymbol(int code) { return code == 0 ? kFirstUserSymbol : code; }

/** In English, for Tr(); empty for a code that is none. */
const char* UserSymbolName(int code);
/** The code of exactly this English name; kNoUserSymbol when there is none. */
int SymbolCodeFromName(std::string_view name);
