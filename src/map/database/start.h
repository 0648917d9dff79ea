#pragma once

/** The maps and their drawing. Once, before the tasks start. */
void StartMapDatabase();

/** The service's two rows of the task table. */
void DatabaseMain();
void DatabaseDrawingMain();
