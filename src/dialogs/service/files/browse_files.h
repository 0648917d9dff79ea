#pragma once

/** "Browse Files": the drives, and the files of one of them. */
void AddBrowseFiles();
