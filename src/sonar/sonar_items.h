#pragma once

/** The sonar's entries of the menus. */
void AddSonarItems();
