#include "host/program.h"

#include <signal.h>
#include <sys/auxv.h>
#include <unistd.h>

#include <filesystem>
#include <thread>

#include "host/thread.h"

std::string host::ProgramPath() {
  const auto* startedAs = reinterpret_cast<const char*>(getauxval(AT_EXECFN));
  const std::filesystem::path path = startedAs ? startedAs : "instrument";
  return std::filesystem::canonical(path).replace_filename(path.filename());
}

void host::WhenToldToEnd(std::function<void()> onTold) {
  sigset_t signals;
  sigemptyset(&signals);
  for (const int each : {SIGINT, SIGTERM, SIGHUP}) {
    struct sigaction now;
    sigaction(each, nullptr, &now);
    if (now.sa_handler != SIG_IGN) sigaddset(&signals, each);  // who said `nohup` goes on
  }
  pthread_sigmask(SIG_BLOCK, &signals, nullptr);
  std::thread([signals, onTold = std::move(onTold)] {
    NameThread("Signals");
    int which;
    sigwait(&signals, &which);
    pthread_sigmask(SIG_UNBLOCK, &signals, nullptr);
    onTold();
    pause();  // no other thread takes the second one
  }).detach();
}
