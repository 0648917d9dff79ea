#pragma once

#include <QRect>
#include <optional>
#include <string>

namespace host {

/** Where the window was when it was last closed. */
std::optional<QPoint> SavedPlace(const std::string& iniFile);
void SavePlace(const std::string& iniFile, QPoint place);

/** Keeps the saved place while any part of the window would be seen there; else the middle. */
QPoint PlaceWindow(std::optional<QPoint> saved, QSize window, const QRect& workArea);

}  // namespace host
