#pragma once

#include <optional>
#include <vector>

#include "core/text/string.h"
#include "n2k/data/data_types.h"
#include "n2k/data/offered.h"

/** A line of the "Data Viewer": a heading, a device of the network, or a reading. */
struct tDataRow {
  tString name;
  tDataCategory category;
  /** A heading has any device, and only a reading has a data type. */
  tDeviceDataIdent source = {};
  /** The row under which it hangs. */
  std::optional<int> parent = {};

  bool IsBranch() const { return source.data.datatype == tDataIdent::kNone; }
  /** Also in another listing, when rows have come and gone. */
  bool IsSame(const tDataRow& other) const;
};

/** All that the user can choose from, each row behind its parent and its elder siblings' children.
 *  Headings and devices without readings are left out. */
std::vector<tDataRow> ListDataTree(const tDataChoice& choice);
