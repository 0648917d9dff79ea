#include "dialogs/service/factory/ethernet_status.h"

#include <cstdio>

#include "kernel/host/hardware.h"
#include "ui/toolkit/window.h"

tString MacText(const tMacAddress& mac) {
  char text[18];
  std::snprintf(text, sizeof text, "%02X:%02X:%02X:%02X:%02X:%02X", mac[0], mac[1], mac[2], mac[3],
                mac[4], mac[5]);
  return text;
}

void DrawEthernetLamps(const tWindow& window, int firstBox) {
  const struct {
    const char* name;
    bool isLit;
  } lamps[] = {
      {"LINK", EthLinkUp()}, {"100 Mbps", EthIs100Mbps()}, {"Full Duplex", EthIsFullDuplex()}};

  tCanvas& canvas = window.Canvas();
  canvas.PushState();
  canvas.SelectFont(12);
  canvas.SetColor(kSlotFill, kLightGreen);
  for (const auto& lamp : lamps) {
    const tRect box = window.Control(firstBox++).GetRect();
    if (lamp.isLit) canvas.DrawBox(box.Shrunk(2));
    canvas.SetLogicalColor(kSlotText, lamp.isLit ? kColourInk : kColourText);
    canvas.DrawText((box.left + box.right) / 2, (box.top + box.bottom) / 2, lamp.name,
                    kTextOnPoint);
  }
  canvas.PopState();
}
