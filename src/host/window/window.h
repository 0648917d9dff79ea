#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "host/device_key.h"

namespace host {

/** What the unit's window shows and whom it tells. The calls come on the window's thread. */
struct tWindowSetup {
  /** The name in the title. One with "Stretch" in it starts as a plain, resizable window. */
  std::string product;
  /** The name on the case. */
  std::string brand;
  /** Keeps the window's place on the desktop. */
  std::string iniFile;
  /** 800 x 600 pixels of RGB555. */
  std::function<std::vector<std::uint16_t>()> frame;
  /** Of the lamp behind it, 0 to 1. */
  std::function<double()> light;
  std::function<void(tDeviceKey, tKeyMove)> onKey;
  /** Close box and "Exit". The window stays open until EndWindow. */
  std::function<void()> onClose;
  /** The unit is on a boat. From then on the PC stays awake until the program ends. */
  std::function<bool()> isAboard = [] { return false; };
  /** Said on the desktop and in the terminal when the window opens, unless it is empty. */
  std::string warning = {};
};

/** Opens the window and serves it, on the program's first thread, until EndWindow. Returns the
 *  program's exit code. */
int RunWindow(int& argc, char** argv, const tWindowSetup& setup);
/** The unit is off. For any thread, also before there is a window: then it closes at once. */
void EndWindow();

/** Says on the desktop and in the terminal why there will be no unit. Returns the program's exit
 *  code. */
int RefuseToStart(int& argc, char** argv, const std::string& reason);

/** There is a new frame, or other light. For any thread; costs nothing while no window is open. */
void RepaintScreen();

}  // namespace host
