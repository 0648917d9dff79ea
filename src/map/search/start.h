#pragma once

/** The search for things on the map. Once, before the tasks start. */
void StartMapSearch();
/** The service's row of the task table. */
void DataSearchMain();
