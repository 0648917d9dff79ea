#include "make_map/world/shape_file.h"

#include <shapefil.h>

#include <memory>
#include <stdexcept>

#include "core/text/utf8.h"

namespace mapmaker {
namespace {

/** The tables are written in windows-1252, which has more letters than ISO 8859-1. */
std::string Utf8(std::string_view text) {
  constexpr char32_t kFrom0x80[] =
      U"€\x81‚ƒ„…†‡ˆ‰Š‹Œ\x8DŽ\x8F"
      U"\x90‘’“”•–—˜™š›œ\x9DžŸ";
  std::string utf8;
  for (const char letter : text) {
    const auto code = static_cast<unsigned char>(letter);
    AppendCodePoint(utf8, code >= 0x80 && code < 0xA0 ? kFrom0x80[code - 0x80] : code);
  }
  return utf8;
}

}  // namespace

std::vector<tShape> NaturalEarth(const std::string& scale, const std::string& theme,
                                 const std::vector<const char*>& columns) {
  const std::string path = "/usr/share/magics/" + scale + "/ne_" + scale + "_" + theme;
  const std::unique_ptr<SHPInfo, void (*)(SHPHandle)> file(SHPOpen(path.c_str(), "rb"), SHPClose);
  const std::unique_ptr<DBFInfo, void (*)(DBFHandle)> table(DBFOpen(path.c_str(), "rb"), DBFClose);
  if (!file || !table) throw std::runtime_error("cannot read " + path + " (libmagics++-data)");

  std::vector<tShape> shapes(file->nRecords);
  for (int i = 0; i < file->nRecords; ++i) {
    const std::unique_ptr<SHPObject, void (*)(SHPObject*)> object(SHPReadObject(file.get(), i),
                                                                  SHPDestroyObject);
    if (!object) throw std::runtime_error(path + " is damaged");
    auto& parts = shapes[i].parts;
    for (int vertex = 0; vertex < object->nVertices; ++vertex) {
      const int next = static_cast<int>(parts.size());
      if (next == 0 || (next < object->nParts && vertex == object->panPartStart[next])) {
        parts.emplace_back();
      }
      parts.back().push_back({object->padfY[vertex], object->padfX[vertex]});
    }
    for (const char* column : columns) {
      const char* value =
          DBFReadStringAttribute(table.get(), i, DBFGetFieldIndex(table.get(), column));
      shapes[i].values.push_back(Utf8(value ? value : ""));
    }
  }
  return shapes;
}

}  // namespace mapmaker
