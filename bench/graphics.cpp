// links: graphics Qt6::Gui
#include "graphics/graphics.h"

#define QT_NO_KEYWORDS  // "slots" are colours here
#include <QFont>
#include <QGuiApplication>
#include <QImage>
#include <QPainter>
#include <QPainterPath>
#include <QStaticText>
#include <cmath>

#include "core/text/string.h"
#include "graphics/canvas.h"
#include "pairs.h"

/** Our canvas against Qt's raster painter, drawing the same onto 800 x 600 pixels: each in the format
 *  that it is quickest with. */
namespace {

constexpr tSize kScreen{800, 600};

tCanvas& Canvas() {
  static tCanvas& canvas = *new tCanvas;
  if (canvas.GetSize().IsEmpty()) canvas.Attach(tGraphics::CreateSurface(kScreen));
  canvas.SetRestingColours();
  canvas.SetClipRect(0, 0, 799, 599);
  return canvas;
}

QImage& Image() {
  static QImage& image = *new QImage(kScreen.width, kScreen.height, QImage::Format_RGB32);
  return image;
}

/** Places that differ from call to call, as on a page. */
struct tPlaces {
  unsigned random = 7;
  int Next(int below) {
    random = random * 1664525 + 1013904223;
    return static_cast<int>((random >> 8) % below);
  }
};

void OurBox(benchmark::State& state) {
  tCanvas& canvas = Canvas();
  tPlaces places;
  for (auto _ : state) {
    const int x = places.Next(600), y = places.Next(500);
    canvas.DrawBox(x, y, x + 149, y + 65);
  }
}
void QtBox(benchmark::State& state) {
  QPainter painter(&Image());
  const QColor colour(224, 232, 240);
  tPlaces places;
  for (auto _ : state) {
    const int x = places.Next(600), y = places.Next(500);
    painter.fillRect(x, y, 150, 66, colour);
  }
}
BENCHMARK(OurBox)->Name("box/ours");
BENCHMARK(QtBox)->Name("box/yardstick");

/** Dashes two pixels wide with soft edges, as routes are drawn. */
void OurLine(benchmark::State& state) {
  tCanvas& canvas = Canvas();
  canvas.SetFillPattern(0x0FFF, 16);
  canvas.SetColor(kSlotGap, kNoColour);
  tPlaces places;
  for (auto _ : state) {
    canvas.DrawLine(places.Next(800), places.Next(600), places.Next(800), places.Next(600),
                    kLinePatterned2);
  }
}
void QtLine(benchmark::State& state) {
  QPainter painter(&Image());
  painter.setRenderHint(QPainter::Antialiasing);
  QPen pen(Qt::black, 2, Qt::CustomDashLine, Qt::FlatCap);
  pen.setDashPattern({6, 2});
  painter.setPen(pen);
  tPlaces places;
  for (auto _ : state) {
    painter.drawLine(QPointF(places.Next(800), places.Next(600)),
                     QPointF(places.Next(800), places.Next(600)));
  }
}
BENCHMARK(OurLine)->Name("line/ours");
BENCHMARK(QtLine)->Name("line/yardstick");

void OurText(benchmark::State& state) {
  tCanvas& canvas = Canvas();
  canvas.SelectFont(12);
  const tString text = "Select Starting Waypoint";
  tPlaces places;
  for (auto _ : state) canvas.DrawText(places.Next(600), places.Next(580), text);
}
void QtText(benchmark::State& state) {
  QPainter painter(&Image());
  QFont font("Open Sans");
  font.setPixelSize(15);
  painter.setFont(font);
  const QStaticText text("Select Starting Waypoint");
  tPlaces places;
  for (auto _ : state) painter.drawStaticText(places.Next(600), places.Next(580), text);
}
BENCHMARK(OurText)->Name("text/ours");
BENCHMARK(QtText)->Name("text/yardstick");

constexpr int kBigIcon = 70;

void OurIcon(benchmark::State& state) {
  tCanvas& canvas = Canvas();
  canvas.SelectIconSet(0);
  tPlaces places;
  for (auto _ : state) canvas.DrawIcon(places.Next(750), places.Next(550), kBigIcon);
}
void QtIcon(benchmark::State& state) {
  const tPixmap icon = tGraphics::IconPixmap(0, kBigIcon);
  QImage image(icon.width, icon.height, QImage::Format_ARGB32_Premultiplied);
  for (int y = 0; y < icon.height; ++y) {
    for (int x = 0; x < icon.width; ++x) {
      const tPixel p = icon.Row(y)[x];
      const tRgb c = UnpackRgb(p);
      image.setPixel(x, y, p == kTransparentPixel ? 0 : qRgb(c.red, c.green, c.blue));
    }
  }
  QPainter painter(&Image());
  tPlaces places;
  for (auto _ : state) painter.drawImage(places.Next(750), places.Next(550), image);
}
BENCHMARK(OurIcon)->Name("icon/ours");
BENCHMARK(QtIcon)->Name("icon/yardstick");

/** Faces of small dials and boxes onto their places. (Copies of half a screen are as fast as memory
 *  for both.) */
void OurSurface(benchmark::State& state) {
  tCanvas& canvas = Canvas();
  const tSharedHandle face = tGraphics::CreateSurface({100, 100});
  tPlaces places;
  for (auto _ : state) {
    const int side = 40 + places.Next(60);
    canvas.DrawSurface({places.Next(700), places.Next(500)}, face, {0, 0}, {side, side});
  }
}
void QtSurface(benchmark::State& state) {
  const QImage face(100, 100, QImage::Format_RGB32);
  QPainter painter(&Image());
  painter.setCompositionMode(QPainter::CompositionMode_Source);
  tPlaces places;
  for (auto _ : state) {
    const int side = 40 + places.Next(60);
    const QPoint place(places.Next(700), places.Next(500));
    painter.drawImage(place, face, QRect(0, 0, side, side));
  }
}
BENCHMARK(OurSurface)->Name("surface/ours");
BENCHMARK(QtSurface)->Name("surface/yardstick");

/** A coast: 1,000 points around the middle of the screen, in bays and headlands. */
std::vector<tScreenPoint> Coast() {
  std::vector<tScreenPoint> points;
  tPlaces places;
  for (int i = 0; i < 1000; ++i) {
    const double angle = i * 2 * M_PI / 1000;
    const double radius = 200 + 60 * std::sin(7 * angle) + places.Next(12);
    points.emplace_back(static_cast<int>(400 + 1.3 * radius * std::cos(angle)),
                        static_cast<int>(300 + radius * std::sin(angle)));
  }
  return points;
}

void FillCoast(tCanvas& canvas, const std::vector<tScreenPoint>& points) {
  canvas.BeginPolygon();
  canvas.BeginContour();
  for (const auto& p : points) canvas.AddPolygonPoint(p.x, p.y);
  canvas.ClosePolygon();
  canvas.FillPolygon();
}

void OurPolygon(benchmark::State& state) {
  tCanvas& canvas = Canvas();
  const auto points = Coast();
  for (auto _ : state) FillCoast(canvas, points);
}
void QtPolygon(benchmark::State& state) {
  QPolygon polygon;
  for (const auto& p : Coast()) polygon << QPoint(p.x, p.y);
  QPainter painter(&Image());
  painter.setPen(Qt::NoPen);
  painter.setBrush(QColor(224, 232, 240));
  for (auto _ : state) painter.drawPolygon(polygon, Qt::OddEvenFill);
}
BENCHMARK(OurPolygon)->Name("polygon/ours");
BENCHMARK(QtPolygon)->Name("polygon/yardstick");

/** A full page: a map's ground and coast, 100 symbols with names, a dozen boxes with values. */
void Page(benchmark::State& state) {
  tCanvas& canvas = Canvas();
  const auto points = Coast();
  const tString name = "Fairway Buoy", value = "12.8", caption = "Depth (m)";
  for (auto _ : state) {
    canvas.SetColor(kSlotFill, kMapWater);
    canvas.DrawBox(0, 0, 799, 599);
    canvas.SetColor(kSlotFill, kMapLand);
    FillCoast(canvas, points);
    tPlaces places;
    for (int i = 0; i < 100; ++i) {
      const int x = places.Next(800), y = places.Next(600);
      canvas.DrawIcon(x, y, 10000 + i % 80, true);
      canvas.SelectFont(11);
      canvas.DrawText(x, y + 14, name, kTextCentred | kTextOutlined);
    }
    canvas.SetLogicalColor(kSlotFill, kColourWindow);
    for (int i = 0; i < 12; ++i) {
      const int x = 10 + i % 4 * 150, y = 10 + i / 4 * 80;
      canvas.DrawBox(x, y, x + 140, y + 66, kBoxCallout, 10);
      canvas.SelectFont(11);
      canvas.DrawText(x + 6, y + 3, caption);
      canvas.SelectFont(24);
      canvas.DrawText(x + 70, y + 42, value, kTextOnPoint);
    }
  }
}
BENCHMARK(Page)->Name("page")->Unit(benchmark::kMillisecond);

}  // namespace

int main(int argc, char** argv) {
  qputenv("QT_QPA_PLATFORM", "offscreen");
  int count = 1;
  QGuiApplication application(count, argv);
  return RunPairs(argc, argv);
}
