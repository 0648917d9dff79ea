#include "host/window/window_place.h"

#include "host/ini_file.h"

namespace host {

constexpr const char* kSection = "WINDOW POSITION";

std::optional<QPoint> SavedPlace(const std::string& iniFile) {
  const auto x = ReadIniNumber(iniFile, kSection, "X");
  const auto y = ReadIniNumber(iniFile, kSection, "Y");
  if (!x || !y) return std::nullopt;
  return QPoint(*x, *y);
}

void SavePlace(const std::string& iniFile, QPoint place) {
  // A folder that cannot be written only costs the place: the next start is centred.
  WriteIni(iniFile, kSection, "X", std::to_string(place.x()));
  WriteIni(iniFile, kSection, "Y", std::to_string(place.y()));
}

QPoint PlaceWindow(std::optional<QPoint> saved, QSize window, const QRect& workArea) {
  if (saved && workArea.intersects(QRect(*saved, window))) return *saved;
  const QSize rest = (workArea.size() - window).expandedTo({0, 0});
  return workArea.topLeft() + QPoint(rest.width() / 2, rest.height() / 2);
}

}  // namespace host
