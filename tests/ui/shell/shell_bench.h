#pragma once

#include <functional>
#include <string>

#include "host/device_key.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/shell/groupmanager/shown_group.h"
#include "ui/toolkit/window_code.h"
#include "userdata/window_key.h"

/** The shell on a clock that is turned by hand, with pages and popups that note what they are told.
 *  Group (3, 0) has page 10 alone. Group (3, 1) has 11, 12 and 13 at (0, 0), (400, 0) and (0, 300),
 *  and 14 at (400, 300), which cannot be selected. All but 10 show a value of the user's choice. */
namespace shell_bench {

constexpr tWindowKey kAlarm{kAlarmWindow, 0};
constexpr tWindowKey kSteering{kSteeringWindow, 0};
/** From 5000 on; 5900 to 5999 cover what lies under them. */
constexpr tWindowKey Dialog(int id) { return {kDialogWindow, id}; }

/** Starts the shell at the first call. Shows a group without popups and forgets what was noted. */
void Begin(int mode = 3, int group = 0);
/** Carries a wish out and returns when every task waits again. */
void Do(const std::function<void(tGroupManagerProxy& shell)>& wish);

void Hold(tDeviceKey key);
void LetGo(tDeviceKey key);
void Press(tDeviceKey key);

/** The key events since the last call as "window:code", in their order. */
std::string Keys();
/** What the last picture drew, likewise. */
std::string Picture();
/** Pictures made since the last call. */
int Pictures();

}  // namespace shell_bench
