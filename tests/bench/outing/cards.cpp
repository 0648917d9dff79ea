#include "bench/outing/cards.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>

namespace {

/** What fsck.fat says of clusters that are taken but hold nothing. FAT writes its two tables, its
 *  count of free clusters and a file's size one after the other, so they may also hang at the end of
 *  a file, or be known to one of the three only. */
constexpr const char* kOfLostClusters[] = {
    "Reclaimed ",          "cluster chain length is > ",
    "Truncating file to ", "FATs differ but appear to be intact",
    "Using first FAT",     "Free cluster summary wrong",
    "Auto-correcting",
};
constexpr const char* kSmallTalk[] = {"fsck.fat ", " files, ", "Leaving filesystem unchanged"};

std::string Quoted(const std::string& word) {
  std::string quoted = "'";
  for (const char letter : word) quoted += letter == '\'' ? "'\\''" : std::string(1, letter);
  return quoted + "'";
}

/** The tools for cards lie where not everybody looks. */
std::string Tool(const std::string& line) { return "PATH=$PATH:/usr/sbin " + line; }

}  // namespace

bool MakeCard(const std::string& card, int megabytes) {
  std::filesystem::remove(card);
  const std::string make = "mkfs.fat -C -F " + std::string(megabytes <= 512 ? "16 " : "32 ") +
                           Quoted(card) + " " + std::to_string(megabytes * 1024) + " >/dev/null";
  return std::system(Tool(make).c_str()) == 0;
}

bool CopyOntoCard(const std::string& file, const std::string& card) {
  return std::system(Tool("mcopy -i " + Quoted(card) + " " + Quoted(file) + " ::").c_str()) == 0;
}

std::string CardFaults(const std::string& card, bool wasCutOff) {
  FILE* check = popen(Tool("fsck.fat -n " + Quoted(card) + " 2>&1").c_str(), "r");
  if (!check) return "fsck.fat does not run";
  std::string faults, file;
  for (char text[400]; std::fgets(text, sizeof text, check);) {
    const std::string line = text;
    const auto isSaid = [&](const char* words) { return line.find(words) != line.npos; };
    if (line == "\n" || std::ranges::any_of(kSmallTalk, isSaid)) continue;
    if (wasCutOff && std::ranges::any_of(kOfLostClusters, isSaid)) continue;
    // A file's name stands on the line before what is wrong with it.
    line.starts_with('/') ? file = line : faults += file + line;
  }
  pclose(check);
  return faults;
}
