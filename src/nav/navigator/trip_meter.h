#pragma once

#include "userdata/settings/trip.h"

/** Time, way and speeds since the user has reset them, as long as he wants them counted. The real boat and
 *  the simulated one each have their own trip. All of it under the system object's mutex. */

/** Below that a boat swings at her moorings, in knots. */
constexpr double kSlowestTripKnots = 0.5;

/** The simulated boat's while she sails, and while nobody has a position and the real one has no trip yet.
 *  Else the real one's. */
tTripData ShownTrip();
/** What the user has reset, or what that boat has sailed. */
void SetShownTrip(const tTripData& trip);

/** To the trip of the boat that is shown. */
void CountTripMove(double nauticalMiles, double knots);
void CountTripSecond(double knots);

/** After power-on: tells the trips apart that older versions have stored. */
void RestoreTrips();
