#pragma once

#include <cstdint>
#include <optional>

#include "core/text/string.h"

/** Carries the data boxes of the pages to a file of a card (".odx") and back:
 *
 *      StartLayoutSave(drive, "Overlay.odx", OverlaySlotOf(page));  // overlay_slots.h
 *      ...
 *      void OnTimer(int event) override {
 *        if (event == kLayoutSavingEvent) bar.SetValue(LayoutTransfer().percent);
 *        if (event == kLayoutSavedEvent && LayoutTransfer().result != tLayoutResult::Done) ...
 *
 *  Loading posts kLayoutLoadingEvent and kLayoutLoadedEvent. The last event comes however it ends.
 *  For any task. */

enum class tLayoutResult {
  Done,
  NotOpened,    // no such card or file
  CardFull,     // has no room; a file that had the name is as it was
  WriteFailed,  // the same when the card is gone or fails
  Damaged,  // no layout file, not a whole one, or a page of it is too large; nothing has changed
};

struct tLayoutTransfer {
  int percent = 0;
  tLayoutResult result = tLayoutResult::Done;
};

/** Of the transfer that runs, or of the last one. */
tLayoutTransfer LayoutTransfer();

/** Done by the "Overlay Data" task, one after the other. Drives count from 0; without a slot all
 *  pages are saved. Loading leaves the pages alone that the file does not have. */
void StartLayoutSave(int drive, const tString& name, std::optional<int> slot = {});
void StartLayoutLoad(std::int32_t fileId);

/** The same on the caller's task. */
tLayoutResult SaveScreenLayout(int drive, const tString& name, std::optional<int> slot = {});
tLayoutResult LoadScreenLayout(std::int32_t fileId);

/** The task's row of the task table. */
void OverlayDataMain();
