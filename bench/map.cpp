// links: bench_maps test_bench Qt6::Gui
#define QT_NO_KEYWORDS  // "slots" are those of the views here
#include <QGuiApplication>
#include <QImage>
#include <QPainter>
#include <random>

#include "bench/factory_files.h"
#include "bench/picture_file.h"
#include "graphics/display.h"
#include "graphics/graphics.h"
#include "map/database/atlas_catalogue.h"
#include "map/database/bench_maps/map_bench.h"
#include "map/database/bench_maps/village.h"
#include "map/database/map_database.h"
#include "map/database/render/block_transform.h"
#include "map/database/render/line_pen.h"
#include "map/database/render/view_maps.h"
#include "pairs.h"

/** A whole picture from the map files on their drives, against Qt's raster painter drawing what is
 *  visible of it from arrays of pixels that are ready, with plain names. Both smooth wide lines.
 *  PICTURES=folder keeps what both drew. */
namespace {

namespace fs = std::filesystem;
using namespace map_bench;

const QRect kScreen(0, 0, 800, 600);

QColor ColourOf(tPixel pixel) {
  const tRgb colour = UnpackRgb(pixel);
  return {colour.red, colour.green, colour.blue};
}
QColor PaletteColour(int index) { return ColourOf(tDisplay::PalettePixel(std::uint8_t(index))); }

class tReadyPicture {
 public:
  explicit tReadyPicture(const tViewTransform& view) : view(view) {
    CollectLabels();
    tViewMaps& maps = *MapDatabase().Slot(0).maps;
    for (const tAT5Layer& layer : MapDatabase().Catalogue().drawLayers) {
      for (subLevel = 0; subLevel < layer.subLevels; ++subLevel) {
        const auto isDue = [&](auto& definition) { return definition.layer == layer.code; };
        for (const tMapSelection& map : maps.selection) {
          const tBlockTransform transform(view, *map.section);
          maps.ForEachRun(map, view.groundMetresPerPixel, isDue,
                          [&](const tViewRun& run) { Collect(run, transform); });
        }
        shapes.insert(shapes.end(), outlines.begin(), outlines.end());
        outlines.clear();
      }
    }
  }

  void Draw(QImage& image) const {
    QPainter painter(&image);
    painter.fillRect(kScreen, ColourOf(tDisplay::LogicalPixel(kColourMapCoverage)));
    for (const tShapes& some : shapes) {
      painter.setPen(some.pen);
      painter.setBrush(some.brush);
      painter.setRenderHint(QPainter::Antialiasing, some.pen.width() > 1);
      for (const QPolygon& area : some.areas) painter.drawPolygon(area);
      for (const QPolygon& line : some.lines) painter.drawPolyline(line);
    }
    QFont font("DejaVu Sans");
    font.setPixelSize(13);
    painter.setFont(font);
    painter.setPen(Qt::black);
    for (const tLabel& label : labels) {
      painter.drawImage(label.at - label.icon.rect().center(), label.icon);
      if (label.angle != 0)
        painter.setTransform(
            QTransform().translate(label.at.x(), label.at.y()).rotate(-label.angle));
      painter.drawText(label.angle == 0 ? label.at : QPoint(), label.text);
      if (label.angle != 0) painter.resetTransform();
    }
  }

 private:
  struct tShapes {
    QPen pen = Qt::NoPen;
    QBrush brush = {};
    std::vector<QPolygon> areas = {}, lines = {};
  };
  struct tLabel {
    QPoint at;
    QImage icon;
    QString text;
    int angle;
  };

  void CollectLabels() {
    tViewTransform tilted = view;
    tilted.perspective = true;
    const tPicture picture(tilted);
    for (const tLabelQueueEntry& label : MapDatabase().Slot(0).labels) {
      const QPoint at(label.pixel.x, label.pixel.y);
      if (!kScreen.contains(at)) continue;
      const tPixmap icon = tGraphics::IconPixmap(label.iconSet, label.symbol);
      const QImage image(reinterpret_cast<const uchar*>(icon.pixels), icon.width, icon.height,
                         icon.stride * 2, QImage::Format_RGB555);
      labels.push_back({at, image.convertToFormat(QImage::Format_RGB32),
                        QString::fromStdString(label.text.ToUtf8()), label.angle});
    }
  }

  tShapes LinesOf(const tAT5LineStyleAttributes& style) const {
    return {QPen(PaletteColour(style.colour), tLinePen(style, view).Width(),
                 style.isPatterned ? Qt::DashLine : Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin)};
  }

  static void AddLine(tShapes& to, const tAT5VertexBlock& line, const tBlockTransform& transform) {
    bool goesOn = false;
    transform.Trace(line, {}, [&](const tPathPiece& piece) {
      const QPoint from(piece.from.x, piece.from.y), end(piece.to.x, piece.to.y);
      const bool isVisible =
          piece.isDrawn && (QRect(from, from) | QRect(end, end)).intersects(kScreen);
      if (isVisible && !goesOn) to.lines.push_back(QPolygon({from}));
      if (isVisible) to.lines.back() << end;
      goesOn = isVisible;
    });
  }

  void Collect(const tViewRun& run, const tBlockTransform& transform) {
    if (const auto* pattern = run.definition->Template<tAT5RoadFeature>()) {
      const auto* style = pattern->styles.ChooseBand(view.groundMetresPerPixel, subLevel);
      if (!style || tLinePen(*style, view).Width() == 0) return;
      tShapes& lines = shapes.emplace_back(LinesOf(*style));
      tAT5RoadFeature road = *pattern;
      run.ForEach(road, [&](int) { return AddLine(lines, road.vertices, transform), true; });
    } else if (const auto* areas = run.definition->Template<tAT5AreaFeature>()) {
      const auto* style = areas->styles.ChooseBand(view.groundMetresPerPixel, subLevel);
      tAT5AreaFeature area = *areas;
      if (style) CollectAreas(run, transform, area, *style);
    }
  }

  void CollectAreas(const tViewRun& run, const tBlockTransform& transform, tAT5AreaFeature& area,
                    const tAT5FillStyle& style) {
    tShapes& fills = shapes.emplace_back(tShapes{.brush = PaletteColour(style.colour)});
    tShapes& lines = outlines.emplace_back(LinesOf(style.outline));
    run.ForEach(area, [&](int) {
      QPolygon rings;  // joined at the first point of all
      for (const tAT5VertexBlock& part : area.Parts()) {
        if (lines.pen.width() > 0) AddLine(lines, part, transform);
        QPolygon ring;
        transform.Trace(part, {},
                        [&](const tPathPiece& piece) { ring << QPoint(piece.to.x, piece.to.y); });
        if (ring.isEmpty() || !ring.boundingRect().intersects(kScreen)) continue;
        rings << ring << ring.first();
        rings << QPoint(rings.first());
      }
      if (style.IsFilled() && !rings.isEmpty()) fills.areas.push_back(rings);
      return true;
    });
  }

  const tViewTransform view;
  int subLevel = 0;
  std::vector<tShapes> shapes, outlines;
  std::vector<tLabel> labels;
};

void AddOurs(const std::string& name, const tViewTransform& view) {
  benchmark::RegisterBenchmark(name.c_str(),
                               [=](benchmark::State& state) {
                                 tPicture picture(view);
                                 for (auto _ : state) picture.Draw();
                               })
      ->Unit(benchmark::kMillisecond)
      ->MeasureProcessCPUTime();
}

void AddPair(const std::string& name, const tViewTransform& view) {
  AddOurs(name + "/ours", view);
  const auto ready = std::make_shared<tReadyPicture>(view);
  QImage image(kScreen.size(), QImage::Format_RGB32);
  benchmark::RegisterBenchmark((name + "/yardstick").c_str(),
                               [=](benchmark::State& state) mutable {
                                 for (auto _ : state) ready->Draw(image);
                               })
      ->Unit(benchmark::kMillisecond)
      ->MeasureProcessCPUTime();

  if (const char* folder = std::getenv("PICTURES")) {
    const std::string path = folder + ("/" + name);
    WritePng(path + ".png", tPicture(view).Pixels().pixels, 800, 600, 800);
    ready->Draw(image);
    image.save(QString::fromStdString(path + "-yardstick.png"));
  }
}

/** Square blocks full of streets about a point; the same ones however many there are. */
tTestMap StreetsAbout(const tMercatorPoint& centre, int blocksEachWay) {
  constexpr int kSide = 500;
  std::vector<tTestBlock> blocks;
  for (int row = -blocksEachWay; row < blocksEachWay; ++row) {
    for (int column = -blocksEachWay; column < blocksEachWay; ++column) {
      std::minstd_rand random(row * 1000 + column + 1'000'000);
      tBytes streets;
      for (int i = 0; i < 60; ++i) {
        streets.U8(0).U16(0).Packed(8).U32(centre.x + column * kSide + int(random() % kSide),
                                           centre.y + row * kSide + int(random() % kSide));
        for (int step = 1; step < 8; ++step)
          streets.Step(int(random() % 41) - 20, int(random() % 41) - 20);
      }
      blocks.push_back({{village::kContour, streets}});
    }
  }
  const int half = blocksEachWay * kSide;
  const tMercatorRect place{centre.y - half, centre.x - half, centre.y + half, centre.x + half};
  tTestMap map = village::Map();
  map.sections = {{place, GridOf(place, 2 * blocksEachWay, blocks)}};
  return map;
}

tViewTransform ViewAt(double latitude, double longitude, double metresAcross) {
  const tLatLon centre = tLatLon::Degrees(latitude, longitude);
  return ViewOf(tMercatorPoint(centre), metresAcross / 799 / std::cos(centre.lat));
}

bool MakeTown(const fs::path& program) {
  const std::string command = (program.parent_path() / "make_map").string() +
                              " town " SHARED_DATA "/towns/baltimore.osm.pbf " +
                              (Folder() / "Maps0/Town.at5").string();
  return std::system(command.c_str()) == 0;
}

}  // namespace

int main(int argc, char** argv) {
  setenv("QT_QPA_PLATFORM", "offscreen", 1);
  const QGuiApplication application(argc, argv);
  Reset();
  bench::AddFactoryFiles(Folder());
  const bool hasTown = MakeTown(fs::absolute(argv[0]));
  const tMercatorPoint small(0, -3'000'000), large(0, -3'100'000);
  PutFile("Small.at5", StreetsAbout(small, 5).Bytes());
  PutFile("Large.at5", StreetsAbout(large, 16).Bytes());
  Rescan();

  AddPair("world", ViewAt(50, 10, 4'000'000));
  AddPair("coast", ViewAt(59, 19, 500'000));
  if (hasTown) AddPair("town", ViewAt(39.283, -76.59, 1500));
  if (!hasTown) std::puts("no town: the shared data is missing");
  AddOurs("tenfold/ours", ViewOf(large, 2));
  AddOurs("tenfold/yardstick", ViewOf(small, 2));
  return RunPairs(argc, argv);
}
