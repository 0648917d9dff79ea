#pragma once

/** What the areas of the unit prepare before its tasks run. Comes after SetProgramPath and before
 * the kernel starts. */
void PrepareUnit();
