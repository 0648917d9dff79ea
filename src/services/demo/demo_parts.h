#pragma once

class tDemoMode;

/** What sonar, radar and maps do in the demo, told to them by their settings. */
void AddDemoParts(tDemoMode& demo);
