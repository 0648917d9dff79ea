// links: kernel
#include <benchmark/benchmark.h>

#include <cstdlib>
#include <semaphore>
#include <thread>

#include "core/heap.h"
#include "core/kernel_lock.h"
#include "host/thread.h"
#include "kernel/idle.h"
#include "kernel/mailbox.h"
#include "kernel/service_proxy.h"
#include "kernel/start.h"
#include "kernel/task.h"
#include "pairs.h"

namespace {

constexpr int kAnswer = 1;
using tAsk = tRequestOf<tComponent::Tests, kFirstRequestCode>;
using tAnswer = tMessageOf<tComponent::Tests, kAnswer>;

void AnsweringTask() {
  tMailbox mailbox;
  tComponentServer::Register(tComponent::Tests, {mailbox.Address(), {1, 0, 0}});
  for (;;) {
    mailbox.WaitForMail();
    Post<tAnswer>(mailbox.GetMail()->As<tAsk>().replyTo);
  }
}

struct tProxy : tServiceProxy {
  tProxy() : tServiceProxy(tComponent::Tests) {}
  using tServiceProxy::Transact;
};

/** The measured loop runs on a task; the benchmark's own thread waits for it. */
void Request(benchmark::State& state) {
  StartTask(CreateTask(100, "Asking", [&] {
    tProxy proxy;
    tRef<tMessage> reply;
    for (auto _ : state) {
      if (proxy.Transact(MakeRef<tAsk>(), kAnswer, reply) != kDone) std::abort();
    }
  }));
  AwaitAllTasks();
}
BENCHMARK(Request)->Name("request/ours")->UseRealTime();

void BareHandOvers(benchmark::State& state) {
  std::binary_semaphore there{0}, back{0};
  bool done = false;
  std::jthread other([&] {
    for (;;) {
      there.acquire();
      if (done) return;
      back.release();
    }
  });
  for (auto _ : state) {
    there.release();
    back.acquire();
  }
  done = true;
  there.release();
}
BENCHMARK(BareHandOvers)->Name("request/yardstick")->UseRealTime();

/** Blocks of 16 to 256 bytes, taken and given back in the manner of messages and texts: some live
 *  on while others come and go. */
template <auto take, auto giveBack>
void Blocks(benchmark::State& state) {
  void* live[64] = {};
  unsigned random = 1;
  for (auto _ : state) {
    random = random * 1664525 + 1013904223;
    void*& block = live[random >> 26];
    if (block) giveBack(block);
    block = take(16 + (random >> 8) % 241);
    benchmark::DoNotOptimize(block);
  }
  for (void* block : live) {
    if (block) giveBack(block);
  }
}
BENCHMARK(Blocks<DeviceMalloc, DeviceFree>)->Name("heap/ours");
BENCHMARK(Blocks<std::malloc, std::free>)->Name("heap/yardstick");

void SafePoint(benchmark::State& state) {
  for (auto _ : state) KernelSafePoint();
}
BENCHMARK(SafePoint)->Name("safe point");

constexpr tTaskRow kTasks[] = {
    {"Idle", 0, tTaskRow::Task, IdleMain},
    {"ComponentServer", 255, tTaskRow::Task, ComponentServerMain},
    {"Tests", 200, tTaskRow::Task, AnsweringTask},
};

}  // namespace

int main(int argc, char** argv) {
  host::StayOnOneCore();  // on several, chance decides how a thread is woken
  StartKernel(kTasks);
  AwaitAllTasks();
  return RunPairs(argc, argv);
}
