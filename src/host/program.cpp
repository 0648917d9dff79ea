#include "host/program.h"

#include <signal.h>
#include <sys/auxv.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <cerrno>
#include <filesystem>
#include <thread>

#include "host/thread.h"

std::string host::ProgramPath() {
  const auto* startedAs = reinterpret_cast<const char*>(getauxval(AT_EXECFN));
  const std::filesystem::path path = startedAs ? startedAs : "instrument";
  return std::filesystem::canonical(path).replace_filename(path.filename());
}

bool host::BeTheOnlyOne(const std::string& path) {
  // A name without a file: it works in a folder that cannot be written, and is gone with the program.
  const std::string name =
      std::to_string(getuid()) + ' ' + std::to_string(std::hash<std::string>()(path));
  sockaddr_un address{.sun_family = AF_UNIX, .sun_path = {}};
  name.copy(address.sun_path + 1, sizeof address.sun_path - 1);
  const int holder = socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
  return bind(holder, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0 ||
         errno != EADDRINUSE;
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
