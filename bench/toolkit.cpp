// links: ui_toolkit test_bench
#include "../tests/bench/window_bench.h"
#include "core/text/number_text.h"
#include "pairs.h"
#include "ui/toolkit/column_list.h"

namespace {

using enum tControlKind;

/** A crowded screen: six controls of five kinds. */
class tThirtyControls : public tWindow {
 public:
  explicit tThirtyControls(const tWindowOrder& order) : tWindow(order, tSize{800, 600}) {}
  void BuildControls() override {
    std::vector<tControlTemplate> controls;
    const tControlKind kinds[] = {CheckBox, DropDownList, NumberEntry, PushButton, Slider};
    for (short i = 0; i < 30; ++i) {
      const tControlPlace place = {static_cast<short>(i % 5 * 158 + 8),
                                   static_cast<short>(i / 5 * 90 + 32), 150, 57};
      controls.push_back({kinds[i % 5], i, place, "Display Mode"});
    }
    CreateControls(controls);
  }
};

void OpenAndDraw(benchmark::State& state) {
  tWindowBench bench;
  for (auto _ : state) {
    bench.Open<tThirtyControls>({kDialogWindow, 1});
    bench.Draw();
    bench.Press("EXIT");
  }
}
BENCHMARK(OpenAndDraw)->Name("open and draw thirty controls")->Unit(benchmark::kMillisecond);

class tNames : public tWindow {
 public:
  tNames(const tWindowOrder& order, int rows) : tWindow(order, tSize{640, 480}), rows(rows) {}
  void BuildControls() override {
    static constexpr tControlTemplate kControls[] = {{ColumnList, 0, {16, 32, 608, 432}}};
    CreateControls(kControls);
    auto& list = Control<tColumnList>(0);
    list.AddColumn({.from = 0, .to = 400, .text = [](int row) { return IntText(row); }});
    list.AddColumn({.from = 401, .to = 584, .text = [](int row) { return IntText(row * 7); }});
    list.SetRowCount(rows);
  }
  const int rows;
};

void Scroll(benchmark::State& state, int rows) {
  tWindowBench bench;
  auto& names = bench.Open(MakeRef<tNames>(bench.Order({kDialogWindow, 1}), rows));
  auto& list = names.Control<tColumnList>(0);
  for (auto _ : state) {
    bench.Press(list.Selection() + 1 < rows ? "DOWN" : "LEFT*2");
    bench.Draw();
  }
}
BENCHMARK_CAPTURE(Scroll, fifty_thousand_rows, 50000)->Name("list/ours");
BENCHMARK_CAPTURE(Scroll, as_many_as_are_seen, 18)->Name("list/yardstick");

}  // namespace

int main(int argc, char** argv) { return RunPairs(argc, argv); }
