#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

/** Files that a user puts onto a card to give the instrument other pictures and languages. */

/** The selected skin's folder, with drive letter and closing backslash. Chosen at the first call.
 */
const std::string& GetSkinFolder();
/** Where skin files lie when the skin lacks them: 0, 1 and 2; null from 3 on. */
const char* GetDefaultSkinFolder(int index);

using tFileBytes = std::vector<std::uint8_t>;

/** A file of the FAT drives; nothing when it cannot be read or is longer than `limit` (16 MiB). */
constexpr std::int32_t kLongestPictureFile = 16 << 20;
std::optional<tFileBytes> ReadWholeFile(const std::string& path,
                                        std::int32_t limit = kLongestPictureFile);
/** The same from an open file, which stays open. */
std::optional<tFileBytes> ReadOpenFile(int fatHandle, std::int32_t limit = kLongestPictureFile);

/** Looks in the skin's folder, then in the default ones. */
std::optional<tFileBytes> ReadSkinFile(const std::string& name,
                                       std::int32_t limit = kLongestPictureFile);
