#include "kernel/trace_echo.h"

#include <string>

#include "core/trace.h"
#include "kernel/host/serial_ports.h"

std::atomic<bool> gDebugEcho{false};

namespace {
constexpr int kPort = 1;

void SendText(const std::string& text) {
  tSerialPorts::Write(kPort, {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()});
}
}  // namespace

void DbgFlush() {
  if (!gDebugEcho || !gDebugMode) return;
  while (const auto line = TakeNewTraceLine()) SendText(*line);
}

void DbgSend(const char* text) {
  if (gDebugEcho) SendText(text);
}

void DbgSendCode(const char* text, int code) {
  if (gDebugEcho) SendText(text + std::to_string(code) + '\r');
}
