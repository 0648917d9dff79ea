#include "services/sensors/network_state.h"

namespace {
const tNetworkState none;
const tNetworkState* state = &none;
}  // namespace

const tNetworkState& NetworkState() { return *state; }

void SetNetworkState(const tNetworkState* network) { state = network ? network : &none; }
