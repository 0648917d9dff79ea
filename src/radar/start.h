#pragma once

/** The radar with its page and dialogs. Once, before the tasks start. */
void StartRadar();
