#include "host/window/skin.h"

#include <algorithm>

namespace host {
namespace {

const tSkinKey kLargeKeys[] = {
    {tDeviceKey::ZoomOut, {1010, 186, 71, 54}}, {tDeviceKey::ZoomIn, {1096, 186, 71, 54}},
    {tDeviceKey::Pages, {1010, 254, 71, 54}},   {tDeviceKey::Waypoint, {1096, 254, 71, 54}},
    {tDeviceKey::Menu, {1010, 318, 71, 54}},    {tDeviceKey::Exit, {1096, 318, 71, 54}},
    {tDeviceKey::Enter, {1010, 386, 71, 54}},   {tDeviceKey::Power, {1096, 386, 71, 54}},
    {tDeviceKey::Up, {1060, 66, 59, 32}},       {tDeviceKey::Down, {1060, 128, 59, 34}},
    {tDeviceKey::Left, {1018, 66, 41, 95}},     {tDeviceKey::Right, {1119, 66, 39, 95}},
};

const tSkinKey kSmallKeys[] = {
    {tDeviceKey::ZoomOut, {677, 247, 46, 37}}, {tDeviceKey::ZoomIn, {729, 247, 46, 37}},
    {tDeviceKey::Pages, {677, 301, 46, 37}},   {tDeviceKey::Waypoint, {729, 301, 46, 37}},
    {tDeviceKey::Menu, {677, 355, 46, 37}},    {tDeviceKey::Exit, {729, 355, 46, 37}},
    {tDeviceKey::Enter, {677, 409, 46, 37}},   {tDeviceKey::Power, {729, 409, 46, 37}},
    {tDeviceKey::Up, {709, 133, 33, 31}},      {tDeviceKey::Down, {709, 165, 33, 31}},
    {tDeviceKey::Left, {686, 152, 23, 25}},    {tDeviceKey::Right, {742, 152, 23, 25}},
};

}  // namespace

const tSkin kLargeSkin = {
    "large",   {1199, 864}, {112, 133, 800, 600}, {112, 739, 800, 40}, {1000, 645, 177, 75},
    kLargeKeys};
const tSkin kSmallSkin = {"small",           {794, 556},         {31, 44, 624, 468},
                          {677, 60, 98, 30}, {677, 474, 98, 30}, kSmallKeys};

const tSkinKey* tSkin::KeyAt(QPoint point) const {
  const auto key = std::find_if(keys.begin(), keys.end(),
                                [&](const tSkinKey& k) { return k.place.contains(point); });
  return key == keys.end() ? nullptr : &*key;
}

}  // namespace host
