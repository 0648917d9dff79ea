#pragma once

/** The sonar with its pages and dialogs. Once, before the tasks start. */
void StartSonar();
