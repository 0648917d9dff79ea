#pragma once

/** Has the sonar follow its settings records and tell the system object what it measures. Before
 *  the tasks start. */
void StartSonarService();

/** The service's row of the task table. Every 50 ms the timer interrupt wakes it; when a ping is
 *  due, it takes one from the player and has the manager work it up. */
void SonarMain();
