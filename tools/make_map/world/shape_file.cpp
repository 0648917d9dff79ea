#include "make_map/world/shape_file.h"

#include <shapefil.h>

#include <memory>
#include <stdexcept>

#include "core/text/code_pages.h"

namespace mapmaker {

std::vector<tShape> NaturalEarth(const std::string& scale, const std::string& theme,
                                 const std::vector<const char*>& columns) {
  const std::string path = "/usr/share/magics/" + scale + "/ne_" + scale + "_" + theme;
  const std::unique_ptr<SHPInfo, void (*)(SHPHandle)> file(SHPOpen(path.c_str(), "rb"), SHPClose);
  const std::unique_ptr<DBFInfo, void (*)(DBFHandle)> table(DBFOpen(path.c_str(), "rb"), DBFClose);
  if (!file || !table) throw std::runtime_error("cannot read " + path + " (libmagics++-data)");

  const std::u32string_view letters = UpperHalfOf("windows-1252");  // of the tables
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
      shapes[i].values.push_back(Utf8FromCodePage(value ? value : "", letters));
    }
  }
  return shapes;
}

}  // namespace mapmaker
