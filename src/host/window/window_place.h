#pragma once

#include <QRect>
#include <optional>
#include <span>
#include <string>

namespace host {

/** Where the window was when it was last closed. */
std::optional<QPoint> SavedPlace(const std::string& iniFile);
void SavePlace(const std::string& iniFile, QPoint place);

/** Keeps the saved place while some of the window would be seen there on one of the PC's screens, or
 *  all of it; else the middle of the first. */
enum class tSeen { InPart, Whole };
QPoint PlaceWindow(std::optional<QPoint> saved, QSize window, std::span<const QRect> screens,
                   tSeen least);

}  // namespace host
