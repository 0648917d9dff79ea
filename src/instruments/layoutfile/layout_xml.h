#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "core/text/xml_reader.h"
#include "instruments/overlays/overlay_set.h"

/** What a layout file (".odx") holds: the data boxes of pages, placed for this unit's screen. */
struct tScreenLayout {
  /** The user's own name for a reading. */
  struct tCaption {
    tDeviceDataIdent item;
    tString text;
  };

  std::vector<tOverlaySet> sets;
  std::vector<tCaption> captions;
};

/** The file's text. It has no root element, and is 8-bit text whatever its first line says: older
 *  units expect both. Sets without boxes are there, too: loading them empties their pages. */
std::string WriteScreenLayout(const tScreenLayout& layout,
                              const std::function<void(int percent)>& progress = {});

/** Reads an opened document. Nothing when it breaks off, or holds neither a screen size nor boxes. */
std::optional<tScreenLayout> ReadScreenLayout(
    tXmlReader& reader, const std::function<void(int percent)>& progress = {});
