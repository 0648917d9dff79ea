#include "bench/helm/ports.h"

#include <array>
#include <fstream>
#include <sstream>

#include "bench/plugs.h"
#include "bench/task_bench.h"

namespace {

tPlugs plugs;
std::array<std::ofstream, kSerialPorts> serialFiles;
std::ofstream canFile;

std::string TextOf(const std::string& name) {
  std::ifstream file(name, std::ios::binary);
  if (!file) throw tScriptError("cannot read " + name);
  std::ostringstream text;
  text << file.rdbuf();
  return text.str();
}

void OpenFile(std::ofstream& file, const std::string& name) {
  file = std::ofstream(name, std::ios::binary);
  if (!file) throw tScriptError("cannot write " + name);
}

void Save(std::ofstream& file, const std::string& text) {
  if (file.is_open() && !(file << text).flush()) throw tScriptError("a port's file is full");
}

/** What a port sends in a few seconds, once what was under way has gone. */
std::string Listen(std::size_t port) {
  bench::Wait(1000);
  SavePorts();
  bench::Wait(3000);
  const std::string sent = plugs.serial[port].TakeReceived();
  Save(serialFiles[port], sent);
  return sent;
}

}  // namespace

void ConnectPorts() { plugs.Connect(); }

void UseSerialPort(const tWords& words) {
  const std::size_t port = words[0].size() == 1 ? static_cast<std::size_t>(words[0][0] - '0') : 9;
  if (port >= plugs.serial.size()) throw tScriptError("no such port: " + words[0]);
  if (words[1] == "send") {
    plugs.serial[port].Send(TextOf(words[2]));
  } else if (words[1] == "save") {
    OpenFile(serialFiles[port], words[2]);
  } else if (words[1] == "rate") {
    const int rate = plugs.serial[port].Rates().empty() ? 0 : plugs.serial[port].Rates().back();
    if (rate != Number(words[2])) throw tScriptError("it is " + std::to_string(rate));
  } else if (words[1] == "sends" || words[1] == "omits") {
    const std::string sent = Listen(port);
    const bool isSent = sent.find(words[2]) != sent.npos;
    if (isSent != (words[1] == "sends")) throw tScriptError("the port sent: " + sent);
  } else {
    throw tScriptError("send, save, rate, sends or omits?");
  }
}

tPlugs& UnitsPlugs() { return plugs; }
tCanBus& UnitsCanBus() { return plugs.bus; }

void UseCanPort(const tWords& words) {
  if (words[0] == "send") {
    if (!plugs.bus.Play(TextOf(words[1]))) throw tScriptError("no candump log: " + words[1]);
  } else if (words[0] == "save") {
    OpenFile(canFile, words[1]);
  } else {
    throw tScriptError("send or save?");
  }
}

void SavePorts() {
  for (std::size_t port = 0; port < plugs.serial.size(); ++port) {
    Save(serialFiles[port], plugs.serial[port].TakeReceived());
  }
  Save(canFile, plugs.bus.TakeLog());
}
