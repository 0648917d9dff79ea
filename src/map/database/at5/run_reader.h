#pragma once

#include <array>
#include <map>

#include "core/kernel_lock.h"
#include "map/database/at5/block_grid.h"

/** Reads the features of runs, of any maps. Keeps their files open, and the bytes of the runs in
 *  memory for the next pass, until it is told otherwise. For one task at a time. */
class tAT5RunReader {
 public:
  /** Any use will do: nothing here counts on its position. */
  tAT5Reader& FileOf(const tAT5Library& library);

  /** Reads each feature into `record`, a copy of the definition's template, and calls
   *  take(file position) for it, which answers false to stop. A damaged feature ends the run. */
  void ForEach(const tAT5Library& library, const tAT5Run& run, auto& record, auto take) {
    tAT5Reader in;
    Open(library, run, in);
    while (!in.AtEnd()) {
      KernelSafePoint();
      const std::int32_t position = in.FilePosition();
      library.ReadFeature(in, record);
      if (!in.IsGood() || in.FilePosition() == position || !take(position)) return;
    }
  }

  void ForgetBytes();
  /** The user cannot delete a file that is open. */
  void CloseFiles();

 private:
  void Open(const tAT5Library& library, const tAT5Run& run, tAT5Reader& in);

  std::map<std::int32_t, tAT5Reader> files;
  /** By file, position and length. */
  std::map<std::array<std::int32_t, 3>, tRefArray<std::uint8_t>> kept;
  std::int32_t keptBytes = 0;
};
