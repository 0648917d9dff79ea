#pragma once

/** The stored routes by name. */
void AddRoutesScreen();
