#include "ui/toolkit/window_handle.h"

#include "ui/toolkit/window.h"

tWindowHandle::tWindowHandle(const tRef<tWindow>& window) : shared(tRef<tSharedObject>(window)) {}

tWindow* tWindowHandle::Get() const { return static_cast<tWindow*>(shared.Object().Get()); }
tRef<tWindow> tWindowHandle::Window() const { return tRef<tWindow>(Get()); }
