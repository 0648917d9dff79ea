#include "bench/helm/outing_commands.h"

#include "bench/helm/ports.h"
#include "bench/task_bench.h"

namespace {

tOuting* outing = nullptr;

void SetOut(const tWords&) {
  if (!outing) outing = new tOuting(UnitsPlugs(), bench::Wait);
  if (const std::string missing = outing->SetOut(); !missing.empty()) throw tScriptError(missing);
}

void InsertNewCard(const tWords& words) {
  if (!MakeCard(UnitFolder() + "/card.img", Number(words[0]))) throw tScriptError("no card");
}

const tCommands kCommands{
    {"newcard", "MEGABYTES", "an empty card into the slot", InsertNewCard, true},
    {"outing", "", "receiver, full bus, radar, both logs, a route and the map, all at once",
     SetOut},
};

}  // namespace

tOuting& Outing() {
  if (!outing) throw tScriptError("no outing has begun");
  return *outing;
}
