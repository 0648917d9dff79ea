// make_chart_faces FACES.TSV OUT: draws the letters of the charts' texts, as chart_face.h lays them
// out.
#include <algorithm>
#include <cstring>

#include "graphics/assets/chart_face.h"
#include "typefaces.h"

static void Append(std::vector<uint8_t>& data, uint32_t number) {
  for (int shift = 0; shift < 32; shift += 8) data.push_back(number >> shift);
}

/** A capital with an accent that would stand out of its cell is drawn lower. */
static FT_GlyphSlot Load(tTypefaces& typefaces, const std::string& typeface, int width, int height,
                         int code, int room) {
  for (;; --height) {
    auto face = typefaces.At(typeface, width, height);
    if (FT_Load_Char(face, code, FT_LOAD_RENDER | FT_LOAD_TARGET_MONO))
      Fail("a letter can't be drawn");
    if (face->glyph->bitmap_top <= room) return face->glyph;
  }
}

static void AppendGlyph(std::vector<uint8_t>& data, const tChartFace& face, FT_GlyphSlot drawn) {
  size_t start = data.size();
  data.push_back(face.width);
  data.resize(start + face.glyphBytes);
  if (!drawn) return;
  auto& bitmap = drawn->bitmap;
  for (int y = 0; y < int(bitmap.rows); ++y) {
    for (int x = 0; x < int(bitmap.width); ++x) {
      bool ink = bitmap.buffer[y * bitmap.pitch + x / 8] >> (7 - x % 8) & 1;
      int row = face.descent + drawn->bitmap_top - 1 - y, column = drawn->bitmap_left + x;
      if (!ink || row < 0 || column < 0 || row >= face.height || column >= face.width) continue;
      data[start + 1 + row * face.rowBytes + column / 2] |= column % 2 ? 0xF0 : 0x0F;
    }
  }
}

int main(int count, char** words) {
  if (count != 3) Fail("usage: make_chart_faces FACES.TSV OUT");
  tTypefaces typefaces;
  std::vector<tChartFace> faces;
  std::vector<uint8_t> data((tChartFace::kFaces + 1) * sizeof(tChartFace));
  for (auto& row : ReadTable(words[1], 11)) {
    auto number = [&](int column) { return std::stoi(row[column]); };
    tChartFace face{};
    row[1].copy(face.name, sizeof face.name - 1);
    face.width = number(2);
    face.height = number(3);
    face.descent = number(4);
    face.first = number(5);
    face.last = number(6);
    face.rowBytes = (face.width + 7) / 8 * 4;
    face.glyphBytes = 1 + face.height * face.rowBytes;
    face.firstByte = data.size();
    auto drawn = [&](int code) {
      bool printable = (code > 0x20 && code < 0x7F) || (code > 0xA0 && code != 0xAD);
      return row[10] == "all" ? printable : row[10].find(char(code)) != std::string::npos;
    };
    int codes = face.last - face.first + 1;
    uint32_t empty = codes * 4 + 4, next = empty + face.glyphBytes;
    for (int code = face.first; code <= face.last; ++code) {
      Append(data, drawn(code) ? next : empty);
      if (drawn(code)) next += face.glyphBytes;
    }
    Append(data, 0xFFFFFFFF);
    AppendGlyph(data, face, nullptr);
    for (int code = face.first; code <= face.last; ++code) {
      if (drawn(code))
        AppendGlyph(
            data, face,
            Load(typefaces, row[9], number(7), number(8), code, face.height - face.descent));
    }
    faces.push_back(face);
  }
  if (faces.size() != tChartFace::kFaces) Fail("the table must have all faces");
  tChartFace end{};
  end.firstByte = data.size();
  faces.push_back(end);
  std::memcpy(data.data(), faces.data(), faces.size() * sizeof(tChartFace));
  WriteFile(words[2], data);
}
