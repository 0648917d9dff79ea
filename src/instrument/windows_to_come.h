#pragma once

/** Blank windows with the right titles for what has no window yet. An area that builds one adds its
 *  own row (ui/toolkit/window_factory.h) and takes it out of this table. */
void AddWindowsToCome();
