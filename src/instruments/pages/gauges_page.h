#pragma once

/** "Custom Gauges": nothing but the user's data boxes, over a picture from a card. */
void AddGaugesPage();
