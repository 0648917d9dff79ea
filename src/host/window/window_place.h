#pragma once

#include <QRect>
#include <optional>
#include <span>
#include <string>

namespace host {

/** Where the window was when it was last closed. */
std::optional<QPoint> SavedPlace(const std::string& iniFile);
void SavePlace(const std::string& iniFile, QPoint place);

enum class tSeen { InPart, Whole };
/** Keeps the saved place while at least so much of the window would be seen there on one of the PC's
 *  screens; else the middle of the first. */
QPoint PlaceWindow(std::optional<QPoint> saved, QSize window, std::span<const QRect> screens,
                   tSeen least);

}  // namespace host
