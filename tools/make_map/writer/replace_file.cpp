#include "make_map/writer/replace_file.h"

#include <filesystem>
#include <fstream>
#include <stdexcept>

namespace mapmaker {

void ReplaceFile(const std::string& path, std::span<const uint8_t> bytes) {
  // By a name that is not a map's, or the unit would list it.
  const std::filesystem::path fresh = path + ".new";
  std::ofstream file(fresh, std::ios::binary);
  file.write(reinterpret_cast<const char*>(bytes.data()), std::ssize(bytes));
  file.close();
  std::error_code error;
  if (file) std::filesystem::rename(fresh, path, error);
  if (file && !error) return;
  std::filesystem::remove(fresh, error);
  throw std::runtime_error("cannot write " + path);
}

}  // namespace mapmaker
