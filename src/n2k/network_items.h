#pragma once

/** The network's switches in the menus. */
void AddNetworkItems();
