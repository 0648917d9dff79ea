// links: host_window
#include <QApplication>
#include <QImage>
#include <QPainter>

#include "host/window/instrument_window.h"
#include "pairs.h"

namespace {

/** A new picture on the unit's screen, from the frame to what the desktop gets. */
void NewFrame(benchmark::State& state) {
  const std::vector<std::uint16_t> frame(800 * 600, 0x1234);
  const host::tWindowSetup setup{.product = "Mareva-8S",
                                 .brand = "VELMARIX",
                                 .iniFile = "",
                                 .frame = [&] { return frame; },
                                 .light = [] { return 1.0; },
                                 .onKey = [](tDeviceKey, tKeyMove) {},
                                 .onClose = [] {}};
  host::tInstrumentWindow window(setup, host::kLargeSkin, false);
  window.show();
  QApplication::processEvents();
  for (auto _ : state) {
    window.UpdateScreen();
    QApplication::processEvents();
  }
}
BENCHMARK(NewFrame)->Name("new frame/ours")->MeasureProcessCPUTime();

/** A window that has the same picture ready. */
class tReadyPicture : public QWidget {
 public:
  tReadyPicture() : picture(800, 600, QImage::Format_RGB32) {
    picture.fill(Qt::blue);
    setAttribute(Qt::WA_OpaquePaintEvent);
    resize(picture.size());
  }
  void paintEvent(QPaintEvent*) override { QPainter(this).drawImage(0, 0, picture); }

 private:
  QImage picture;
};

void ReadyPicture(benchmark::State& state) {
  tReadyPicture window;
  window.show();
  QApplication::processEvents();
  for (auto _ : state) {
    window.update();
    QApplication::processEvents();
  }
}
BENCHMARK(ReadyPicture)->Name("new frame/yardstick")->MeasureProcessCPUTime();

}  // namespace

int main(int argc, char** argv) {
  qputenv("QT_QPA_PLATFORM", "offscreen");
  QApplication application(argc, argv);
  return RunPairs(argc, argv);
}
