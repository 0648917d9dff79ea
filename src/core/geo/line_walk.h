#pragma once

#include <cstdint>
#include <cstdlib>

/** Tells, step by step along the longer axis of a line, how it moves along the shorter one. */
class tLineSlope {
 public:
  /** A line and its reverse cover the same pixels: the one that runs backwards starts a bit later.
   */
  tLineSlope(int32_t run, int32_t rise)
      : length(std::abs(run)), height(std::abs(rise)), step(Sign(rise)) {
    error = -length - (step < 0);
  }

  int32_t Next() {
    error += 2 * height;
    if (error < 0) return 0;
    error -= 2 * length;
    return step;
  }

  /** Runs on level for as many steps. */
  void Delay(int32_t steps) { error -= 2 * height * std::abs(steps); }

  static int32_t Sign(int32_t distance) { return distance < 0 ? -1 : 1; }

 private:
  int64_t length;
  int64_t height;
  int64_t error;
  int32_t step;
};

/** Calls `plot(x, y)` for every pixel from one end to the other, both included. */
template <typename tPlot>
void BresenhamLine(int32_t x0, int32_t y0, int32_t x1, int32_t y1, tPlot&& plot) {
  const int32_t dx = x1 - x0, dy = y1 - y0;
  plot(x0, y0);
  if (std::abs(dx) >= std::abs(dy)) {
    tLineSlope slope(dx, dy);
    for (int32_t x = x0, y = y0; x != x1;) {
      x += tLineSlope::Sign(dx);
      y += slope.Next();
      plot(x, y);
    }
  } else {
    tLineSlope slope(dy, dx);
    for (int32_t x = x0, y = y0; y != y1;) {
      y += tLineSlope::Sign(dy);
      x += slope.Next();
      plot(x, y);
    }
  }
}

/**
 * Walks the two long edges of a thick line in step: the one from (x0, y0) to (x1, y1) and its
 * parallel from (x2, y2). Calls `fill(x, y, otherY)` for each column of a flat line and
 * `fill(x, y, otherX)` for each row of a steep one; a line at 45 degrees counts as steep. The
 * parallel has to end ahead of (x0, y0).
 */
template <typename tFill>
void BresenhamSpan(int32_t x0, int32_t y0, int32_t x1, int32_t y1, int32_t x2, int32_t y2,
                   tFill&& fill) {
  const int32_t dx = x1 - x0, dy = y1 - y0;
  const auto walk = [](int32_t run, int32_t rise, int32_t lead, int32_t minor, int32_t other,
                       auto&& visit) {
    tLineSlope first(run, rise), second(run, rise);
    second.Delay(lead);
    visit(0, minor, other);
    const int32_t direction = tLineSlope::Sign(run);
    const int32_t steps = (lead + run) * direction;
    for (int32_t i = 0; i < steps; ++i) {
      if (i == std::abs(run)) first.Delay(lead);
      minor += first.Next();
      other += second.Next();
      visit((i + 1) * direction, minor, other);
    }
  };
  if (std::abs(dx) > std::abs(dy)) {
    walk(dx, dy, x2 - x0, y0, y2,
         [&](int32_t along, int32_t y, int32_t otherY) { fill(x0 + along, y, otherY); });
  } else {
    walk(dy, dx, y2 - y0, x0, x2,
         [&](int32_t along, int32_t x, int32_t otherX) { fill(x, y0 + along, otherX); });
  }
}
