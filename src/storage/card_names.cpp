#include "storage/card_names.h"

#include <algorithm>

#include "core/text/collation.h"

namespace {

/** Besides all letters, which are told by their case: ß and ÿ have only one. */
constexpr std::string_view kSigns = ". []()0123456789_^$~!#%&-{}@'`\xDF\xFF";

bool IsLegal(tUnit unit) {
  const bool isSign = unit.page == 0 && kSigns.find(char(unit.code)) != std::string_view::npos;
  return isSign || LowerCase(unit) != UpperCase(unit);
}

}  // namespace

bool IsLegalCardName(const tString& name) {
  return !name.IsEmpty() && std::all_of(name.begin(), name.end(), IsLegal);
}

tString LegalCardName(tString name) {
  for (int i = 0; i < name.Length(); ++i) {
    if (!IsLegal(name[i])) name[i] = '_';
  }
  return name;
}

tString NameFromPc(std::string_view utf8) {
  tString name = utf8;
  name.ReplaceUnit('?', '_');
  return name;
}

tString ShownCardName(std::string_view path) {
  tString name = NameFromPc(path.substr(path.rfind('\\') + 1));
  name.ToTitleCase();
  if (const int dot = name.ReverseFindChar('.'); dot >= 0) {
    tString extension = name.Mid(dot, name.Length() - 1);
    extension.ToLower();
    name.Truncate(dot);
    name += extension;
  }
  return name;
}

bool IsNoteOfAMac(std::string_view name) { return name.starts_with("._"); }

tString WithoutDrive(const tString& path) {
  const int start = path.Find(':') + 1;
  return path.Mid(start + (start < path.Length() && path[start] == '\\'), path.Length() - 1);
}

tString WithoutFolders(const tString& path) {
  return path.Mid(path.ReverseFindChar('\\') + 1, path.Length() - 1);
}

bool IsSameName(tString a, tString b) {
  a.ToLower();
  b.ToLower();
  return a == b;
}
