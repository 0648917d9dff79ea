#pragma once

/** What the unit says about its software: in the menu, to the network and to a connected PC. */
struct tSoftwareVersion {
  int major = 1;
  int minor = 4;
  int revision = 0;
  const char* build = "Jan 11 2007  15:43:18";
};
inline constexpr tSoftwareVersion kSoftwareVersion;
inline constexpr const char* kBuildLabel = "Build: PC-Win32";
