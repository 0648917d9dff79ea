#pragma once

#include <string_view>

/** For alarms that go on until somebody comes, written down as in services/audio/melody.h. A tone is
 *  cut after 1250 ms. */
namespace alarm_songs {

// A warning from below, and the long way up.
constexpr std::string_view kDeep =
    "G2 G2 G E27 z | (3G2A2B2 | "
    "c6 B2 | A4 G4 | (3F2G2A2 B4 | G6 z2 | A6 G2 | F4 E4 | (3D2E2F2 G4 | E6 z2 | "
    "c6 d2 | e4 d4 | (3c2B2A2 G4 | A4 B4 | c6 e2 | g4 e4 | (3f2e2d2 c4 | B4 d4 | "
    "G4 A2 B2 | c4 G4 | E4 F4 | G4 D4 | C8 z";

// In haste, and ever upwards.
constexpr std::string_view kShallow =
    "AcecAcec | BdfdBdfd | ^GBdB^GBdB | cBABc2e2 | "
    "AceaecAc | dfafdfaf | edcBc2A2 | B^GE^GA2z2 | "
    "e2efg2ec | d2def2dB | c2cde2cA | BcdB^G2E2 | "
    "ABcdefga | gfedcBA^G | AcBdcedf | e2c2A2z2 | "
    "cegecege | BdgdBdgd | AcfcAcfc | GBeBGBeB | "
    "A2ABc2AE | d2def2dA | edcBABcd | efedc2B2 | "
    "cBA^GA2e2 | A2E2A2z2";

// Something plays down there.
constexpr std::string_view kZone =
    "G | "
    "c3de3c | f3ed3A | B3cd3B | e2d2c2G2 | c3de3g | a3gf3d | e3cd3B | c2G2c2z2 | "
    "a2a2g3e | f2f2e3c | d3ef3d | g2f2e2d2 | e3gc'3g | a3fd3f | e3cd3B | c2e2c2z2";

// A dance, for the harbour is near.
constexpr std::string_view kArrival =
    "D4G2B4G2 | d4B2d4B2 | c4A2^F4A2 | G2A2B2D6 | G4B2d4B2 | e4c2e4g2 | d4B2c4A2 | G4B2G6 | "
    "D4G2B4G2 | d4B2g4d2 | e4c2A4c2 | B2c2d2G6 | E4G2c4e2 | d4B2G4B2 | A4B2c4^F2 | G4D2G6 | "
    "g6^f2e2d2 | e4c2A6 | ^f6e2d2c2 | d4B2G6 | e6d2c2B2 | c4A2^F6 | D2^F2A2c6 | B4A2d6 | "
    "G4B2d4g2 | e4d2c4e2 | d4B2A4c2 | B2d2g2d6 | c4A2^F6 | B4A2G6";

// It turns and turns, and finds no way.
constexpr std::string_view kOffCourse =
    "G | "
    "^FGA^Ac^AAG | ^FGA^Acd^dd | c^AAG^FAD^F | G2D2G2z2 | "
    "d^cdefed^c | dc^AA^Acdf | ed^cde2A2 | d2A2d2z2 | "
    "^FGA^Ac^AAG | ^FGA^Acd^dd | c^AAG^FAD^F | G2D2G2z2 | "
    "^dd^dfgf^dd | cBcd^ddcB | c^AAGA2^F2 | G2^A2D2z2 | "
    "^AA^Acdc^AA | G^FGA^AAG^F | GA^Acd2^A2 | c2A2^F2z2 | "
    "^FGA^Ac^AAG | ^FGA^Acd^dd | c^AAG^FAD^F | G2D2G2z2 | "
    "cBcd^ddcB | ^AA^Acdc^AA | GA^Acd2G2 | ^A2A2G2z2 | "
    "^fgag^ffe^d | d^ccB^AA^GG | GA^AB^cd^de | d2^A2G2z2 | "
    "d^def^ffe^d | d^ccB^AA^GG | ^FAc^dd2c2 | ^A2G2D2z2 | "
    "G^Ad^AG^Ad^A | ^FAcA^FAcA | G^Adg^f2d2 | ^d2c2A2z2 | "
    "^FGA^Ac^AAG | ^FGA^Acd^dd | c^AAG^FAD^F | G2D2G2z2 | "
    "^DG^AG^DG^AG | D^FA^FD^FAc | ^AAG^FG2A2 | ^A2c2d2z2 | "
    "G^FGA^AA^Ac | ^cc^cd^dd^de | fe^dd^ccB^A | A2^F2D2z2 | "
    "fefgfe^dd | ^dd^df^ddc^A | c^Acd^d2c2 | d2^A2^F2z2 | "
    "GA^AAG^FG2 | D2^F2G2z2";

// Slowly, as a ship swings.
constexpr std::string_view kAnchor =
    "G4B4d4 | e8d4 | B4A4G4 | A8z4 | A4c4e4 | ^f8e4 | d4c4A4 | B8z4 | "
    "G4B4d4 | g8^f4 | e4d4B4 | c4d4e4 | d4B4G4 | E4G4A4 | B4A4^F4 | G8z4 | "
    "e4e4^d4 | e8B4 | c4B4A4 | B4G4E4 | A4^F4D4 | G8z4";

// A musical box.
constexpr std::string_view kTimer =
    "c2e2g2ec | d2f2a2fd | e2g2c'2ge | fed2B2G2 | c2e2g2ec | A2c2f2cA | G2Bdf2d2 | edc2G2z2 | "
    "a2gfe2c2 | f2edc2A2 | B2dgf2d2 | gfe2c2e2 | a2gfe2g2 | f2agf2d2 | egc'2g2e2 | d2G2c2z2";

}  // namespace alarm_songs
