#pragma once

/** Answers when sun and moon rise and set (services/sun_moon/sun_moon_proxy.h). The service's row of
 *  the task table. */
void StartSunMoonServer();
