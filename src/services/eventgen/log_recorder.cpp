#include "services/eventgen/log_recorder.h"

std::vector<tLogRecorder*>& LogRecorders() {
  static auto& recorders = *new std::vector<tLogRecorder*>;
  return recorders;
}

std::int64_t LoggedBytesPerSecond(int drive) {
  std::int64_t bytes = 0;
  for (tLogRecorder* log : LogRecorders()) bytes += log->BytesPerSecond(drive);
  return bytes;
}
