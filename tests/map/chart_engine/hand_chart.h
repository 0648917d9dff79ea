#pragma once

#include <string>
#include <vector>

#include "core/checksum.h"
#include "map/chart_engine/drawing/paint_map.h"

/** Two small charts, put together byte by byte. Each has one map of 1024 by 1024 units, 4 metres each,
 *  with its corner at 0, 0. */
namespace hand_chart {

struct tBytes : std::vector<uint8_t> {
  tBytes(std::initializer_list<uint8_t> bytes = {}) : vector(bytes) {}

  tBytes& Put(int width, std::initializer_list<int64_t> numbers) {
    for (const int64_t number : numbers) {
      for (int i = 0; i < width; ++i) push_back(static_cast<uint8_t>(number >> 8 * i));
    }
    return *this;
  }
  tBytes& Add(const std::vector<uint8_t>& more) {
    for (const uint8_t byte : more) push_back(byte);
    return *this;
  }
  tBytes& Text(std::string_view text) { return Add({text.begin(), text.end()}); }
  tBytes& Zeros(size_t count) { return Add(std::vector<uint8_t>(count)); }
  tBytes& Record(int head, const tBytes& body) {
    return Put(2, {head | 0x8000}).Put(1, {std::ssize(body)}).Add(body);
  }
  tBytes& End() { return Record(0, tBytes().Put(4, {-1})); }
  /** Appends, and says where. */
  int64_t Place(const tBytes& more) { return std::ssize(Add(more)) - std::ssize(more); }
  void Patch(size_t at, const tBytes& with) { std::ranges::copy(with, begin() + at); }
};

/** A port at 1000, 1000 with diesel and petrol under fuel, and a tide station at 3000, 2000. */
inline tBytes Container() {
  const auto table = [](int type, int size, int count, const tBytes& rest) {
    return tBytes().Put(4, {12 + std::ssize(rest)}).Put(2, {type, 0, size, count}).Add(rest);
  };
  const tBytes names =
      table(0, 2, 3, tBytes().Put(2, {18, 23, 30}).Text({"Fuel\0Diesel\0Petrol", 19}));
  constexpr int kNamesAt = 12 + 4 * 12;
  const tBytes tables[] = {
      table(2, 10, 1, tBytes().Put(2, {1}).Put(4, {kNamesAt, kNamesAt + std::ssize(names)})),
      table(3, 4, 0, {}),
      table(4, 4, 0, {}),
      table(5, 4, 0, {}),
      table(6, 6, 1, tBytes().Put(2, {0, 1, 0})),
      table(7, 6, 3, tBytes().Put(2, {0, 2, 1, 0, 3, 1, 0, 1, 0})),
      table(8, 12, 2, tBytes().Put(4, {1000, 1000, 12, 3000, 2000, 24})),
      table(9, 12, 2, tBytes().Put(4, {36, 0, 12, 42, 12, 24}).Text({"HAVEN\0QUAY", 11})),
      table(10, 12, 2,
            tBytes()
                .Put(4, {36, 12, 12, 56, 24, 24})
                .Put(2, {0, 40, -40, 2, 1, 0, 0, 2, 0, 0})
                .Put(2, {17 << 5, 0, 0, 1, 3, 12, 0})),
      table(11, 4, 1, tBytes().Put(2, {13, 3})),
      table(12, 8, 1, tBytes().Put(2, {0, 2, 20, 0}).Add({7, 8})),
      table(13, 6, 1, tBytes().Put(2, {0x80, 18, 0, 5, 0, 0, 4}).Put(4, {0x3FC00000})),
  };
  tBytes container = tBytes().Zeros(10).Put(2, {12}).Zeros(4 * 12).Add(names);
  for (size_t i = 0; i < std::size(tables); ++i)
    container.Patch(12 + 4 * i, tBytes().Put(4, {container.Place(tables[i])}));
  return container;
}

/** Water of 2 to 5 metres west of u = 600. In it land from 100 to 300, with a hole from 180 to 220;
 *  a sounding of 3.4 metres at u, v = 400, 200; a red can buoy "R 4" with a red light at 500, 500;
 *  and a contour in every kind of step from 700, 100. */
inline tBytes Nv2() {
  tBytes file = tBytes{0x80, 0, 0, 0, 0xAB, 0x73, 0x12, 0x08}.Zeros(2066 - 8 + 200);
  file.Patch(128, tBytes().Put(2, {58, 54}));
  file.Patch(182, tBytes().Put(4, {Crc32(std::span(file).subspan(130, 52))}));

  const auto ring = [&](int u1, int v1, int u2, int v2) {
    tBytes edge = tBytes().Put(2, {u1, v1});
    for (const auto& [u, v] : {std::pair(u2, v1), {u2, v2}, {u1, v2}, {u1, v1}})
      edge.Add({0x88}).Put(2, {u, v});
    return file.Place(edge.Add({0}));
  };
  const auto shape = [](uint8_t objectClass) {
    return tBytes().Put(2, {0, 0, 1024, 1024}).Add({objectClass, 0, 6});
  };
  tBytes layers;
  const auto layer = [&](uint8_t category, tBytes features, const tBytes& classes, int least = 0,
                         int greatest = 0) {
    layers.Record(18, tBytes{category, 0, 0}
                          .Put(4, {file.Place(features.End()), 0, least, greatest})
                          .Add(classes));
  };
  layer(38,
        tBytes().Record(
            24, shape(41).Add({8}).Put(4, {20, 50}).Add({1}).Put(4, {ring(0, 0, 600, 1024)})),
        tBytes{41}.Put(4, {0x60000000, 0}), 20, 50);
  layer(62,
        tBytes().Record(26, shape(74)
                                .Add({0, 2})
                                .Put(4, {ring(100, 100, 300, 300), ring(180, 180, 220, 220)})
                                .Add({0})),
        {});
  const int64_t contour =
      file.Place(tBytes().Put(2, {700, 100}).Add({0x7F, 0x18, 50, 0x81, 20, 0x89, 0xF6, 30, 0}));
  layer(37, tBytes().Record(32, shape(42).Add({0, 1}).Put(4, {contour})), {});
  layer(140,
        tBytes().Record(45, tBytes()
                                .Put(4, {1000, 500})
                                .Put(2, {1000, 1000})
                                .Add({136, 0, 0, 0})
                                .Put(2, {34, 600, 300})),
        {});
  layer(88,
        tBytes()
            .Record(0x4000 | 40, tBytes{14, 0, 6, 5, 2, 1, 3, 9, 0}.Put(4, {2000, 2000}))
            .Record(40, tBytes{71, 0, 6, 4, 1, 3, 0xFF, 0xFF}.Put(4, {2000, 2000})),
        tBytes{14}.Put(4, {0x50100000, 0}).Add({71}).Put(4, {0x22000000, 0}));

  const int64_t first = file.Place(layers.End());
  const int64_t map = file.Place(tBytes().Record(
      17, tBytes().Put(4, {0, 0, 0, 4096, 4096, 0, 1024, 1024, 0, first, 0, 0, 0})));
  const int64_t texts =
      file.Place(tBytes().Record(48, tBytes().Put(2, {9, 9, 9, 3}).Text("R 4")).End());
  file.Patch(2066, tBytes()
                       .Record(4, tBytes().Put(4, {map}))
                       .Record(5, tBytes{0, 0, 0}.Put(4, {texts}))
                       .Record(6, tBytes().Put(4, {file.Place(Container())}))
                       .Record(16, tBytes().Zeros(130))
                       .End());
  return file;
}

/** An island from 100 to 200, a sounding of 12.5 metres at u, v = 400, 200 and the aid "R 4" at 500, 500. */
inline tBytes Legacy() {
  constexpr int64_t kBias = 0x2000000;
  tBytes cell = tBytes().Put(2, {58, 0, 0x9753, 0x8642}).Zeros(62);
  const auto block = [](const tBytes& body) {
    return tBytes().Put(2, {2 + std::ssize(body)}).Add(body).Put(2, {0});
  };
  tBytes base = tBytes().Zeros(4);
  const auto section = [&](uint8_t id, const tBytes& bytes) {
    base.Put(3, {cell.Place(bytes)}).Add({id});
  };
  section(1, block(tBytes{0x88}
                       .Put(2, {100, 100})
                       .Add({0x98, 100, 0, 0x98, 0, 100, 0xF0, 0x98, 0x80 | 93, 0, 0x98, 0,
                             0x80 | 100, 0x89})));
  section(4, tBytes().Put(2, {4, 150, 150, 150, 100}));
  section(2, block(tBytes{1, 0, 0x80, 1, 144, 200, 0, 0}.Text("12.").Add({0x80 | '5'})));
  section(3, block(tBytes{1, 1, 0, 3, 244, 244, 0, 0x91}.Text("R ").Add({0x80 | '4'})));
  const int64_t sections = cell.Place(base.Add({0, 0, 0, 255}));
  const int64_t tile = cell.Place(tBytes()
                                      .Zeros(6)
                                      .Put(4, {kBias, kBias, kBias + 4096, kBias + 4096})
                                      .Put(2, {0, 1024})
                                      .Put(3, {sections}));
  cell.Patch(
      54,
      tBytes().Put(4, {cell.Place(Container())}).Add({0, 0, 0, 0xED}).Put(4, {tile, 0xFF000000}));
  return tBytes().Put(2, {0xF00D, 4}).Text("Hand").Put(2, {0xF001, 4, 20, 0, 0xFFFF, 0}).Add(cell);
}

/** The first map of a file on a surface, unless told otherwise a pixel for each unit. */
struct tSheet {
  explicit tSheet(chart::tChartFile& file, int zoom = 12, chart::tPoint centre = {2048, 2048},
                  double rotation = 0)
      : view(file.Maps().at(0), zoom, centre, kSize),
        lens(view, chart::tViewport::At(view, centre, kSize, rotation)),
        pace(file.Bytes().Size()),
        painting{file, lens, options, surface, pace} {}

  static constexpr chart::tPoint kSize{1024, 1024};
  chart::tChartView view;
  chart::tLens lens;
  chart::tOptions options;
  chart::tSurface surface{kSize};
  tPace pace;
  chart::tPainting painting;
};

inline std::unique_ptr<chart::tChartFile> Open(std::span<const uint8_t> bytes,
                                               chart::tFormat format) {
  return chart::tChartFile::Open(std::make_unique<chart::tMemorySource>(bytes), format);
}

}  // namespace hand_chart
