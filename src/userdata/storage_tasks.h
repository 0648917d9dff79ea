#pragma once

/** Loads the user's data from the flash: the ".dat" file next to the program. Before any task runs,
 *  since all of them read settings when they begin. */
void StartUserData();

/** True when another program runs this unit and has its data: this one should end. */
bool IsUserDataInUse();

/** False when the file cannot be written: the unit works, but forgets all when it goes off. */
bool IsUserDataKept();

/** Entry of the `DataStorage` task: writes all that has changed into the flash once a minute,
 *  and a second after anybody has written or deleted something there by itself. */
void DataStorageMain();

/** Entry of the `Compaction` task, which makes room in the flash while nobody else has to do. */
void CompactionMain();
