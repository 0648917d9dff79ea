#pragma once

#include "n2k/eth/ip_layer.h"

struct tLease {
  tIpAddress ip = kNoIp;
  tIpAddress subnetMask = kNoIp;  // when the server has said it
};

/** Gives the layer an address: the one that a BootP or DHCP server offers within 4 s, else the first
 *  from 192.168.0.21 on that nobody answers for, else none. */
tLease FindOwnAddress(tIpLayer& layer);

/** Nothing unless it answers this unit's request. */
std::optional<tLease> ReadBootpReply(tBytes reply);
