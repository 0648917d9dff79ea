#pragma once

#include <compare>
#include <memory>
#include <string>

#include "storage/fat/cluster_chain.h"
#include "storage/fat/fat_record.h"

class tFatDrive;

/** Where a record lies on the card. */
struct tRecordPlace {
  uint32_t sector = 0;
  uint32_t offset = 0;  // bytes within it
  auto operator<=>(const tRecordPlace&) const = default;
};

/** A file or folder in use. All who use the same one share its node, so that each sees at once what
 *  the others did to it. */
struct tFatNode {
  tFatDrive* drive = nullptr;        // null once the drive is gone: the node is of no use any more
  std::shared_ptr<tFatNode> parent;  // null for the root folder
  tRecordPlace place;
  tFatRecord record;
  tClusterChain chain;

  bool IsRoot() const { return !parent; }
  bool IsFolder() const { return IsRoot() || record.IsFolder(); }
};
using tFatNodeRef = std::shared_ptr<tFatNode>;
