#pragma once

#include <QRect>
#include <optional>
#include <span>
#include <string>

namespace host {

/** Where the window was when it was last closed. */
std::optional<QPoint> SavedPlace(const std::string& iniFile);
void SavePlace(const std::string& iniFile, QPoint place);

/** Keeps the saved place while any part of the window would be seen on one of the PC's screens; else
 *  the middle of the first. */
QPoint PlaceWindow(std::optional<QPoint> saved, QSize window, std::span<const QRect> screens);

}  // namespace host
