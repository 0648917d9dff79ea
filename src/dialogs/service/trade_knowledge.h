#pragma once

#include <array>
#include <cstdint>
#include <string_view>

#include "services/pclink/pc_frame.h"
#include "ui/toolkit/window_code.h"

// What the service department knows and users don't: names of files, and keys that no screen tells.

/** WPT so often on a file of "Browse Files" sends it to what it is software for. */
constexpr int kWptPressesToSend = 5;
/** PAGES so often in the sonar test lets the arrows trim its sensitivities. */
constexpr int kPagesPressesToTrim = 5;
/** Has the file screens look at the drives again. */
constexpr std::array<int, 6> kRefillKeys = {kZoomOutKey, kZoomOutKey, kZoomInKey,
                                            kZoomInKey,  kZoomOutKey, kZoomOutKey};
/** Opens the processor's clock on "Internal System Information". */
constexpr std::array<int, 4> kClockKeys = {kZoomOutKey, kZoomInKey, kZoomOutKey, kZoomInKey};

/** Names are compared in lower case. */
constexpr std::string_view kGpsFirmwareFile = "gpsflash.vup";
constexpr const char* kGpsDownloaderFile = "Sirfdl.bin";
constexpr const char* kGpsModuleName = "VG-100";

/** A file whose name begins so is software that a unit takes in one piece. */
struct tSoftwareMark {
  std::string_view prefix;
  std::uint8_t kind;
  std::uint8_t product;
};
constexpr tSoftwareMark kSoftwareMarks[] = {
    {"mareva-", kPcUnitKind, kPcUnitProduct},   {"kestrin-", kPcUnitKind, kPcUnitProduct},
    {"brisling-", kPcUnitKind, kPcUnitProduct}, {"fellgard-", kPcUnitKind, kPcUnitProduct},
    {"altavane-", kPcUnitKind, kPcUnitProduct}, {"vg-", 1, 0},
};
