#pragma once

#include <algorithm>
#include <string>

#include "core/memory_stream.h"
#include "graphics/graphics.h"
#include "map/plotter/image_overlay.h"
#include "storage/file_reader.h"

/** 1000 x 1000 metres in red (0), green (1) and blue (2): from afar 20 x 20 red pixels, run-length
 *  coded; closer a western tile that is green below and blue above, and an eastern one wherever
 *  `eastOffset` leads. */
inline std::string OverlayFile(int eastOffset) {
  constexpr int kWest = 53, kRootData = 69, kWestData = 74;
  tMemoryStream out;
  for (const int v : {1000, 1000, 0, 0, 3}) out.WriteInt32(v);
  for (const int v : {255, 0, 0, 0, 0, 255, 0, 255, 0}) out.WriteUInt8(v);
  out.WriteInt16(20).WriteInt16(20).WriteInt32(kRootData).WriteInt32(5).WriteInt16(2).WriteInt16(1);
  out.WriteInt32(kWest).WriteInt32(eastOffset);
  out.WriteInt16(1).WriteInt16(2).WriteInt32(kWestData).WriteInt32(2).WriteInt32(0);
  for (const int v : {0, 255, 255, 255, 255, 1, 2}) out.WriteUInt8(v);
  return {out.Bytes().begin(), out.Bytes().end()};
}

/** The file's square on so many pixels, with this course up; empty when it is refused. */
inline tPixmap DrawOverlayFile(const auto& bytes, int pixels, int course = 0) {
  tRefArray<std::uint8_t> memory(static_cast<int>(bytes.size()));
  std::copy(bytes.begin(), bytes.end(), memory.Get());
  tFileReader file;
  file.OpenMemory(memory, static_cast<int>(bytes.size()));
  const auto overlay = tImageOverlay::Read(file, 0);
  if (!overlay) return {};
  tCanvas canvas;
  canvas.Attach(tGraphics::CreateSurface({pixels, pixels}));
  const tPixmap picture = tDrawState::Of(canvas.GetSurface())->pixmap;
  picture.Fill(0);
  overlay->Draw(canvas, {{0, 0}, {1000, 1000}, {pixels, pixels}, course, {500, 500}}, file);
  return picture;
}
