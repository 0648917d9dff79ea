// links: map_chart chart_maker test_bench Qt6::Gui
#define QT_NO_KEYWORDS  // "slots" are those of the views here
#include <QGuiApplication>
#include <QImage>
#include <QPainter>
#include <QPainterPath>
#include <QStaticText>
#include <semaphore>
#include <thread>

#include "../tests/map/chart/chart_rig.h"
#include "bench/task_bench.h"
#include "kernel/event_flags.h"
#include "kernel/idle.h"
#include "kernel/task.h"
#include "make_chart/make_chart.h"
#include "map/chart/chart_window.h"
#include "map/chart/open_chart.h"
#include "map/chart_engine/drawing/styles.h"
#include "map/chart_engine/features/outline.h"
#include "map/chart_engine/symbols/point_symbol.h"
#include "pairs.h"

namespace {

using chart::tShape;

struct tScene {
  const char* name;
  double latitude, longitude, metresPerPixel;

  tMercatorPoint Centre() const { return tMercatorPoint(tLatLon::Degrees(latitude, longitude)); }
};
constexpr tScene kHarbour{"harbour", 38.975, -76.475, 5.23};
constexpr tScene kBay{"bay", 38.86, -76.35, 46.3};
/** Far inside the land of the eastern shore. */
constexpr tScene kClose{"close", 38.93, -76.13, 0.18};

tChartRig* rig;

/** What the engine finds in the middle map of the last picture, ready for Qt. Textures are left out,
 *  and one small picture stands for all symbols. */
struct tReadyArrays {
  tReadyArrays() {
    const tOpenChart open;
    chart::tChartFile& file = *open.File();
    const tChartWindow window =
        *tChartWindow::Prepare(file, rig->view, rig->kSize, kMapData.Load());
    const chart::tLens& lens = *window.MapAt(window.Viewport().centre);
    tPace pace(file.Bytes().Size());
    chart::tAttributes attributes(file.Bytes());
    chart::tOutline outline(file.Bytes(), lens, pace);
    for (const chart::tLayer& layer : ReadLayers(file.Bytes(), lens, pace)) {
      chart::tFeatureWalk walk(file.Bytes(), layer, lens, 0, pace);
      while (const chart::tFeature* feature = walk.Next()) {
        attributes.Use(layer, *feature);
        if (layer.Shape() == tShape::Point) {
          const auto [x, y] = lens.FromMetres(feature->place);
          const auto look = LookOfPoint(layer, feature->objectClass, attributes, file.Texts(), {});
          const auto placements = attributes.Placements();
          const size_t index = feature->highestLevel - lens.View().Level();
          if (feature->depth)
            AddText({x, y}, QString::number(static_cast<int>(*feature->depth * 10)));
          if (look.symbol || layer.Group() == chart::tGroup::Aids) symbols.push_back({x, y});
          if (!look.label.empty() && !(index < placements.size() && placements[index].hidden))
            AddText({x, y}, QString::fromLatin1(look.label));
        } else if (HasStyle(layer) && outline.Read(*feature)) {
          if (layer.Shape() == tShape::Line) {
            for (const auto& stroke :
                 LineStyle(layer, feature->objectClass, attributes, window.options))
              AddLines(outline, stroke, false);
            continue;
          }
          const auto style = AreaStyle(layer, feature->objectClass, attributes, window.options);
          if (!style.fills.empty() && !style.fills[0].texture) AddArea(outline);
          if (style.outline) AddLines(outline, *style.outline, true);
        }
      }
    }
    symbol.fill(Qt::red);
  }

  static void Append(QPolygon& to, std::span<const chart::tPoint> points) {
    for (const auto [x, y] : points) to << QPoint(x, y);
  }
  void AddArea(const chart::tOutline& outline) {
    std::vector<QPolygon> rings;
    for (const auto& edge : outline.Edges()) {
      if (edge.begins) rings.emplace_back();
      Append(rings.back(), outline.Points(edge));
    }
    QPainterPath& area = areas.emplace_back();
    for (const QPolygon& ring : rings) area.addPolygon(ring);
  }
  void AddLines(const chart::tOutline& outline, const chart::tStroke& stroke, bool ofArea) {
    for (const auto& edge : outline.Edges()) {
      if (!(ofArea && edge.unlined))
        Append((stroke.dash == chart::tDash::Solid ? solid : dashed).emplace_back(),
               outline.Points(edge));
    }
  }
  void AddText(QPoint at, const QString& text) { texts.emplace_back(at, QStaticText(text)); }

  void Draw(QImage& picture) const {
    picture.fill(Qt::white);
    QPainter painter(&picture);
    for (const QPainterPath& area : areas) painter.fillPath(area, Qt::yellow);
    painter.setPen(QPen(Qt::black, 0));
    for (const QPolygon& line : solid) painter.drawPolyline(line);
    painter.setPen(QPen(Qt::black, 0, Qt::DashLine));
    for (const QPolygon& line : dashed) painter.drawPolyline(line);
    for (const QPoint at : symbols) painter.drawImage(at, symbol);
    QFont font("DejaVu Sans Mono");
    font.setPixelSize(10);
    font.setStyleStrategy(QFont::NoAntialias);
    painter.setFont(font);
    for (const auto& [at, text] : texts) painter.drawStaticText(at, text);
  }

  std::vector<QPainterPath> areas;
  std::vector<QPolygon> solid, dashed;
  std::vector<QPoint> symbols;
  std::vector<std::pair<QPoint, QStaticText>> texts;
  QImage symbol{14, 16, QImage::Format_ARGB32_Premultiplied};
};

void Draw(benchmark::State& state, const tScene& scene) {
  if (!rig->Draw(scene.Centre(), scene.metresPerPixel)) state.SkipWithError("no chart there");
}

void Ours(benchmark::State& state, const tScene& scene) {
  for (auto _ : state) Draw(state, scene);
}

/** With the file opened anew, and none of it in memory. */
void Cold(benchmark::State& state, const tScene& scene) {
  for (auto _ : state) {
    VectorCharts().ReloadCharts();
    Draw(state, scene);
  }
}

void ByQt(benchmark::State& state, const tScene& scene) {
  Draw(state, scene);
  const tReadyArrays arrays;
  QImage picture(rig->kSize.width, rig->kSize.height, QImage::Format_RGB32);
  for (auto _ : state) arrays.Draw(picture);
}

void Cursor(benchmark::State& state, const tScene& scene) {
  Draw(state, scene);
  for (auto _ : state) benchmark::DoNotOptimize(rig->Ask(scene.Centre()));
}

void Measure(const tScene& scene, const char* what, void (*run)(benchmark::State&, const tScene&),
             const tScene& on) {
  benchmark::RegisterBenchmark((std::string(scene.name) + what).c_str(), run, on)
      ->Unit(benchmark::kMillisecond);
}

/** Real time from a question to its answer, while another task of the same priority, as in the unit,
 *  opens the chart and draws its first picture. Starts the kernel. */
void AskWhileDrawing(const tScene& scene) {
  using tClock = std::chrono::steady_clock;
  constexpr int kPriority = 30, kQuestions = 100;
  static tEventFlags draw(1), ask(1);
  static std::binary_semaphore answered(0);
  bench::Run([&] {
    StartTask(CreateTask(kPriority, "drawing", [&] {
      for (;;) {
        draw.Wait();
        VectorCharts().ReloadCharts();
        rig->Draw(scene.Centre(), scene.metresPerPixel);
      }
    }));
    StartTask(CreateTask(kPriority, "asking", [&] {
      for (;;) {
        ask.Wait();
        rig->Ask(scene.Centre());
        answered.release();
      }
    }));
  });
  const auto set = [](tEventFlags& flags) {
    const tInterrupt interrupt;
    flags.Set(1);
  };

  std::vector<double> ms;
  for (int i = 0; i < kQuestions; ++i) {
    set(draw);
    std::this_thread::sleep_for(std::chrono::microseconds(30 * i));
    const auto start = tClock::now();
    set(ask);
    answered.acquire();
    ms.push_back(std::chrono::duration<double, std::milli>(tClock::now() - start).count());
    AwaitAllTasks();
  }
  std::ranges::sort(ms);
  std::printf("cursor while drawing: median %.1f ms, longest %.1f ms (goal 50)\n",
              ms[ms.size() / 2], ms.back());

  TakeLongestRun();  // only now, since it slows every safe point down
  for (int i = 0; i < 5; ++i) {
    set(draw);
    AwaitAllTasks();
  }
  const tLongestRun longest = TakeLongestRun();
  std::printf("longest run without a safe point: %.1f ms (goal 5)\n",
              longest.microseconds / 1000.0);
}

}  // namespace

int main(int argc, char** argv) {
  const std::vector<std::string> cells = {SHARED_DATA "/charts/US4MD81M.geojsonl.gz",
                                          SHARED_DATA "/charts/US5MD1MC.geojsonl.gz"};
  if (!std::filesystem::exists(cells[0])) return std::printf("no %s\n", cells[0].c_str()) < 0;
  qputenv("QT_QPA_PLATFORM", "offscreen");
  int count = 1;
  QGuiApplication application(count, argv);
  tChartRig unit;
  rig = &unit;
  chartmaker::SaveChart(chartmaker::ReadChart(cells), unit.Folder() + "/Bay.nv2");
  if (!unit.InsertCard("Bay.nv2")) return 1;

  for (const tScene& scene : {kHarbour, kBay}) {
    Measure(scene, "/ours", Ours, scene);
    Measure(scene, "/yardstick", ByQt, scene);
    Measure(scene, "_first/ours", Cold, scene);
    Measure(scene, "_first/yardstick", ByQt, scene);
    Measure(scene, "/cursor", Cursor, scene);
  }
  Measure(kClose, "/ours", Ours, kClose);
  Measure(kClose, "/yardstick", Ours, kHarbour);
  const int result = RunPairs(argc, argv);
  AskWhileDrawing(kBay);
  std::filesystem::remove_all(unit.Folder());
  std::fflush(stdout);
  std::_Exit(result);  // tasks never end
}
