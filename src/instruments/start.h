#pragma once

/** Gauges and data boxes. Once, before the tasks start. */
void StartInstruments();
