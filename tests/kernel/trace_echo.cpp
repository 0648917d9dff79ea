#include "kernel/trace_echo.h"

#include <gtest/gtest.h>

#include "bench/serial_cable.h"
#include "bench/task_bench.h"
#include "core/trace.h"
#include "kernel/host/serial_ports.h"

TEST(Trace, KeepsTheLast50LinesAndCutsLongOnes) {
  for (int i = 0; i < 60; ++i) DbgPrintf("line %i", i);
  EXPECT_EQ(TraceLine(0), "line 59");
  EXPECT_EQ(TraceLine(49), "line 10");
  DbgPrintf("%s", std::string(1000, 'x').c_str());
  EXPECT_EQ(TraceLine(0), std::string(149, 'x'));
  ClearTrace();
  EXPECT_EQ(TraceLine(0), "");
}

TEST(TraceEcho, SendsWhatIsNewWhileItIsOn) {
  tSerialCable cable;
  bench::Wait(5);
  tSerialPorts::SetLineSource([&](int) { return cable.Plug(); });
  tSerialPorts::Open(1, 115200, [](auto) {});
  const auto sent = [&] {
    bench::Wait(100);
    return cable.TakeReceived();
  };
  DbgFlush();
  EXPECT_EQ(sent().find("line"), std::string::npos);
  gDebugEcho = gDebugMode = true;
  while (TakeNewTraceLine()) {
  }
  DbgPrintf("one,");
  DbgPrintf("two,");
  DbgFlush();
  DbgFlush();
  DbgSendCode("code ", -7);
  EXPECT_EQ(sent(), "one,two,code -7\r");
  gDebugEcho = gDebugMode = false;
  tSerialPorts::CloseAll();
  tSerialPorts::SetLineSource(nullptr);
}
