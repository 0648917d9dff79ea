#pragma once

/** What the two serial plugs are for. Every change works at once. */
void AddCommPortsScreen();
/** Which sentences they send. */
void AddNmeaOutputScreen();
