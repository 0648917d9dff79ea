#include "storage/fat/folder_names.h"

#include <algorithm>

#include "core/text/letter_case.h"
#include "storage/fat/folder_reader.h"

namespace {

uint32_t Hash(std::string_view name) {
  uint32_t hash = 2166136261;
  for (const char c : name) hash = (hash ^ uint8_t(c)) * 16777619;
  return hash;
}

uint32_t Hash(const tShortName& name) { return Hash({name.data(), name.size()}); }

}  // namespace

void tFolderNames::Add(const tFatItem& item) {
  entries.push_back(
      {Hash(item.record.Name()), Hash(InCapitals(item.longName)), item.index - item.nameRecords});
}

void tFolderNames::Remove(const tFatItem& item) {
  std::erase_if(entries, [&](const tEntry& entry) {
    return entry.firstRecord == item.index - item.nameRecords;
  });
}

std::vector<uint32_t> tFolderNames::Find(const tFatName& name) const {
  const uint32_t shortHash = Hash(name.shortName);
  const uint32_t longHash = Hash(InCapitals(name.text));
  std::vector<uint32_t> found;
  for (const tEntry& entry : entries) {
    if (entry.longHash == longHash || entry.shortHash == shortHash)
      found.push_back(entry.firstRecord);
  }
  std::sort(found.begin(), found.end());  // the first one in the folder counts
  return found;
}
