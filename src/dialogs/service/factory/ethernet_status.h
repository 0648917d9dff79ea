#pragma once

#include "core/text/string.h"
#include "kernel/host/ethernet_port.h"

class tWindow;

/** "00:1A:2B:3C:4D:5E" */
tString MacText(const tMacAddress& mac);

/** The three lamps of the plug, into the empty group boxes with this id and the two after it. */
void DrawEthernetLamps(const tWindow& window, int firstBox);
