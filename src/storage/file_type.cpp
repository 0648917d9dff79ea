#include "storage/file_type.h"

#include <algorithm>
#include <string>

namespace {

struct tRow {
  std::string_view extension;
  int type;
};

constexpr tRow kTypes[] = {
    {"mp3", 24}, {"ogg", 22}, {"m3u", 30}, {"at5", 10}, {"lcm", 10}, {"jpg", 19}, {"jpe", 19},
    {"gif", 20}, {"lrm", 14}, {"slg", 2},  {"mlb", 17}, {"mdr", 16}, {"usr", 3},  {"loc", 31},
    {"gpx", 31}, {"txt", 4},  {"vap", 5},  {"bt1", 8},  {"bt2", 7},  {"ldr", 9},  {"lop", 11},
    {"nav", 12}, {"001", 12}, {"nv2", 12}, {"lcf", 13}, {"bt5", 1},  {"blg", 15}, {"ice", 37},
    {"png", 18}, {"wav", 21}, {"wma", 23}, {"aac", 25}, {"vup", 26}, {"cuf", 27}, {"spx", 28},
    {"ov2", 33}, {"odx", 34}, {"gdx", 35}, {"csv", 32}, {"rlg", 36}, {"brl", 38}, {"bdx", 39},
    {"dt5", 40}};

char Lower(char c) { return c >= 'A' && c <= 'Z' ? char(c - 'A' + 'a') : c; }

}  // namespace

int GetFileType(std::string_view extension) {
  std::string lower(extension);
  std::transform(lower.begin(), lower.end(), lower.begin(), Lower);
  const auto* row = std::find_if(std::begin(kTypes), std::end(kTypes),
                                 [&](const tRow& r) { return r.extension == lower; });
  return row == std::end(kTypes) ? kUnknownFile : row->type;
}

int GetFileTypeOfName(std::string_view name) {
  return GetFileType(name.substr(name.rfind('.') + 1));
}
