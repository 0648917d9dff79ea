#pragma once

/** Has port 1 speak to the test bench when the unit starts for the factory test. */
void AddFactoryPorts();
