#pragma once

/** The maps and their drawing. Once, before the tasks start. */
void StartMapDatabase();
