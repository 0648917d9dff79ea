#pragma once

/** The screens for settings. Once, before the tasks start. */
void StartSetupDialogs();
