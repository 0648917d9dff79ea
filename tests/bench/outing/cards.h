#pragma once

#include <string>

// What a PC does with the image of a card.

/** An empty one: FAT16 up to 512 megabytes, else FAT32. False when that fails. */
[[nodiscard]] bool MakeCard(const std::string& card, int megabytes);
[[nodiscard]] bool CopyOntoCard(const std::string& file, const std::string& card);

/** What fsck.fat has to say of a card that nobody writes to; empty for a sound one. Of one that was
 *  cut off in its work the traces of lost clusters are left out. */
std::string CardFaults(const std::string& card, bool wasCutOff);
