#pragma once

#include <string_view>

/** What a sentence is for the unit. Talkers differ in the two letters before these. */
enum class tSentenceKind {
  Rmc = 0,
  Gga = 1,
  Gsa = 2,
  Gsv1 = 3,  // the first four messages of a set; what follows them is Unknown
  Gsv2 = 4,
  Gsv3 = 5,
  Gsv4 = 6,
  Mxe = 7,  // of the unit's own receiver modules
  Wpl = 8,
  Mxt = 9,
  Wii = 10,
  Rf1 = 11,
  Mrx = 12,
  Dsc = 13,
  Dse = 14,
  Dsi = 15,
  Dsr = 16,
  Hdg = 18,
  Unknown = 20,
};

/** Unknown for what is cut or damaged, too. */
tSentenceKind ClassifyNmeaSentence(std::string_view sentence);
