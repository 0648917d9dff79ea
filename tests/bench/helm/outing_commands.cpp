#include "bench/helm/outing_commands.h"

#include "bench/helm/ports.h"
#include "bench/task_bench.h"
#include "kernel/task_load.h"

namespace {

tOuting* outing = nullptr;

void SetOut(const tWords&) {
  StopMeasuringRuns();  // it would double the time that hours take
  if (!outing) outing = new tOuting(UnitsPlugs(), bench::Wait);
  const std::string missing = outing->SetOut();
  Demand(missing.empty(), missing);
}

void InsertNewCard(const tWords& words) {
  Demand(MakeCard(CardInSlot(), Number(words[0])), "no card");
}

const tCommands kCommands{
    {"newcard", "MEGABYTES", "an empty card into the slot", InsertNewCard, true},
    {"outing", "", "receiver, full bus, radar, both logs, a route and the map, all at once",
     SetOut},
};

}  // namespace

tOuting& Outing() {
  Demand(outing != nullptr, "no outing has begun");
  return *outing;
}

std::string CardInSlot() { return UnitFolder() + "/card.img"; }

void Demand(bool isSo, const std::string& otherwise) {
  if (!isSo) throw tScriptError(otherwise);
}
