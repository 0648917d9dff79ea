#pragma once

/** The last step of the line, without a question: erases all that the unit has stored, leaves it set
 *  to run its demo, blinks twice and switches off. On the shell's task, which stands still
 *  meanwhile. */
void RunFactoryReset();
