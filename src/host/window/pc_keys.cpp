#include "host/window/pc_keys.h"

namespace host {
namespace {

struct tPcKey {
  Qt::Key key;
  bool onNumberPadOnly;
  tDeviceKey stands;
};

constexpr tPcKey kPcKeys[] = {
    {Qt::Key_Minus, true, tDeviceKey::ZoomOut}, {Qt::Key_A, false, tDeviceKey::ZoomOut},
    {Qt::Key_Plus, true, tDeviceKey::ZoomIn},   {Qt::Key_Z, false, tDeviceKey::ZoomIn},
    {Qt::Key_F1, false, tDeviceKey::Pages},     {Qt::Key_F3, false, tDeviceKey::Waypoint},
    {Qt::Key_F2, false, tDeviceKey::Menu},      {Qt::Key_Escape, false, tDeviceKey::Exit},
    {Qt::Key_Return, false, tDeviceKey::Enter}, {Qt::Key_Enter, false, tDeviceKey::Enter},
    {Qt::Key_End, false, tDeviceKey::Power},    {Qt::Key_Up, false, tDeviceKey::Up},
    {Qt::Key_Down, false, tDeviceKey::Down},    {Qt::Key_Left, false, tDeviceKey::Left},
    {Qt::Key_Right, false, tDeviceKey::Right},
};

/** Linux numbers the keys by their places. */
constexpr struct {
  quint32 place;
  Qt::Key letter;
} kLetters[] = {{38, Qt::Key_A}, {52, Qt::Key_Z}, {54, Qt::Key_C}};

int LatinKey(const QKeyEvent& event) {
  const bool isOtherLetter = event.key() > 0xFF && event.key() < Qt::Key_Escape;
  for (auto& row : kLetters) {
    if (isOtherLetter && row.place == event.nativeScanCode()) return row.letter;
  }
  return event.key();
}

}  // namespace

bool IsScreenCopy(const QKeyEvent& event) {
  return event.modifiers() == Qt::ControlModifier && LatinKey(event) == Qt::Key_C;
}

std::optional<tDeviceKey> DeviceKeyOf(const QKeyEvent& event) {
  const bool onNumberPad = event.modifiers() & Qt::KeypadModifier;
  for (auto& row : kPcKeys) {
    if (row.key == LatinKey(event) && (onNumberPad || !row.onNumberPadOnly)) return row.stands;
  }
  return std::nullopt;
}

}  // namespace host
