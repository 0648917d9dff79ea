#include "instruments/start.h"

void StartInstruments() {}
