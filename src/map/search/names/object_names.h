#pragma once

#include "map/search/records.h"
#include "map/search/search_slot.h"

/** The names of a category's objects in all maps, sorted, each once. */

/** So many rows around a text, which is to land on `row`; the name that shares most of its beginning
 *  is selected. Nothing when it was aborted. Screens ask through tSearchBridge. */
std::optional<tPage<tNearestResult>> SearchNames(const tSearchGroup& group, const tString& text,
                                                 int rows, int row, const tAbortFlag& abort);

/** Moves a page on by so many rows, or back for less than 0, and tells by how many it did: fewer at
 *  the list's ends. The page keeps its size. On the caller's task. */
int ScrollNames(const tSearchGroup& group, std::vector<tNearestResult>& page, int rows);
