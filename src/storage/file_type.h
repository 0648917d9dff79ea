#pragma once

#include <string_view>

/** What a file holds, going by the end of its name. Screens and services pick their files by it.
 *  These are the types that the program itself speaks of; the table in file_type.cpp has all. */
enum tFileType : int {
  kUnknownFile = 0,
  kBackgroundMapFile = 1,
  kSonarLogFile = 2,
  kUserDataFile = 3,
  kTextFile = 4,
  kProgramFile = 5,
  kDataStoreFile = 6,
  kSecondBootFile = 7,
  kFirstBootFile = 8,
  kMapFile = 10,
  kChartFile = 12,
  kSonarColoursFile = 13,
  kDemoSonarChartFile = 15,
  kPngFile = 18,
  kJpegFile = 19,
  kGifFile = 20,
  kWavFile = 21,
  kAacFile = 25,  // the last of five kinds of sounds
  kDisplayUpdateFile = 27,
  kSpeexFile = 28,
  kPlaylistFile = 30,
  kExchangeFile = 31,  // GPX and LOC
  kPointListFile = 32,
  kPointBoxesFile = 33,
  kOverlayFile = 34,
  kDeviceUpdateFile = 26,
  kRadarLogFile = 36,
  kIceDemoSonarChartFile = 37,
  kDemoRadarLogFile = 38,
  kDemoOverlayFile = 39,
  kDemoMapFile = 40,
};

/** Pictures, sounds, texts and unknown kinds, which a long list may rather lack than others. */
constexpr bool IsOfLeastUse(int fileType) {
  return fileType == kUnknownFile || fileType == kTextFile ||
         (fileType >= kPngFile && fileType <= kAacFile) ||
         (fileType >= kSpeexFile && fileType <= kPlaylistFile);
}

/** Three letters in any case, without a dot. */
int GetFileType(std::string_view extension);
/** A name without a dot counts as an extension. */
int GetFileTypeOfName(std::string_view name);
