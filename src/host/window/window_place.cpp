#include "host/window/window_place.h"

#include <algorithm>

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

QPoint PlaceWindow(std::optional<QPoint> saved, QSize window, std::span<const QRect> screens,
                   tSeen least) {
  const auto shows = [&](const QRect& screen) {
    const QRect seen = screen & QRect(*saved, window);
    return least == tSeen::Whole ? seen.size() == window : !seen.isEmpty();
  };
  if (saved && std::ranges::any_of(screens, shows)) return *saved;
  const QSize rest = (screens[0].size() - window).expandedTo({0, 0});
  return screens[0].topLeft() + QPoint(rest.width() / 2, rest.height() / 2);
}

}  // namespace host
