#include "services/eventgen/log_recorder.h"

std::vector<tLogRecorder*>& LogRecorders() {
  static auto& recorders = *new std::vector<tLogRecorder*>;
  return recorders;
}
