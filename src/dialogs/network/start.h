#pragma once

/** The network's screens. Once, before the tasks start. */
void StartNetworkDialogs();
