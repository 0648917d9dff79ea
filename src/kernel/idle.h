#pragma once

/** Entry of the `Idle` task. Being the least urgent, it runs when every other task waits. */
void IdleMain();

/** True when the processor had nothing to do at some moment since the last call: the load watch
 *  lives on it. */
bool TakeIdleRan();
/** The calling task waits until `Idle` has run. */
void WaitForIdle();

/** For a thread that is no task, such as a test that turns the clock by hand: returns when every
 *  task waits, and none for a call of the PC. */
void AwaitAllTasks();
/** Ends the firmware: every task stays where it stands at its next safe point, and no interrupt
 *  gets in any more. The calling thread keeps the kernel lock and ends the program. */
void StopKernel();
