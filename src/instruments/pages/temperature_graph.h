#pragma once

/** "Temp Graph": what the temperature sensors have measured in the last twenty minutes. */
void AddTemperatureGraph();
