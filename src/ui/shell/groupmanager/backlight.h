#pragma once

/** What a short press of PWR does: steps through full, half and no light. Units in the factory test
 * go dark and back to full light. */
void StepBacklight(bool inFactoryTest);
