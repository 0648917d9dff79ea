#include "pages/map/map_picture.h"

#include <cmath>

#include "core/geo/rgb555_surface.h"
#include "core/geo/rounding.h"
#include "core/geo/view_warp.h"
#include "graphics/display.h"
#include "graphics/graphics.h"
#include "host/clock.h"
#include "map/database/database_proxy.h"
#include "services/plotjobs/draw_job_tracker.h"
#include "ui/toolkit/shell.h"

namespace {

tRgb555Surface PixelsOf(const tSharedHandle& surface) {
  const tPixmap& picture = tDrawState::Of(surface)->pixmap;
  return {picture.pixels, picture.width, picture.height, picture.stride};
}

/** Its colours are those of the day, and would dazzle. No map has them at night. */
void DarkenSky(tCanvas& canvas, const tRect& area) {
  const tRgb555Surface screen = PixelsOf(canvas.GetSurface());
  const tRect rows = area.And(tRect::At({0, 0}, {screen.width, screen.height}));
  for (int y = rows.top; y <= rows.bottom && !rows.IsEmpty(); ++y) {
    tPixel* row = screen.Row(y) + rows.left;
    if (*row != kSkyPixel && *row != kBeyondTheMapPixel) continue;
    std::fill_n(row, rows.Width(), tDisplay::LogicalPixel(kColourNoMap));
  }
}

}  // namespace

tViewTransform tMapAim::View(tSize area, tSize picture, tScreenPoint inset) const {
  const double metres = static_cast<double>(worldWidth) / std::max(area.width - 1, 1);
  const tScreenPoint middle = inset + anchor;
  const auto corner = [&](int x, int y) {
    return tMercatorPoint(
        centre.y - RoundToInt32((y - middle.y) * metres),
        tMercatorPoint::Wrapped(centre.x + RoundToInt32((x - middle.x) * metres)));
  };
  return {corner(0, picture.height - 1),
          corner(picture.width - 1, 0),
          {picture.width, picture.height},
          rotation,
          centre,
          1,
          isPerspective,
          {area.width, area.height}};
}

void tMapPicture::Begin(tSize area) {
  constexpr int kNarrow = 400;
  Forget();
  if (area != areaSize) {
    End();
    areaSize = area;
    margins = area.width < kNarrow ? tSize{30, 20} : tSize{60, 40};
  }
  isFree = isFree || DrawJobs().IsReady();
}

void tMapPicture::End() {
  if (job) DrawJobs().Cancel(job->number, surface);
  job.reset();
  surface = {};
}

tSize tMapPicture::SurfaceSize() const {
  return {(areaSize.width + margins.width) | 1, (areaSize.height + margins.height) | 1};
}

bool tMapPicture::MakeSurface() {
  if (!surface) surface = tGraphics::CreateSurface(SurfaceSize());
  if (surface) return true;
  margins = {};
  surface = tGraphics::CreateSurface(SurfaceSize());
  if (surface) Shell().NotifyDisplaySettingsChanged();
  return static_cast<bool>(surface);
}

// ---- deciding

tViewTransform tMapPicture::NextView() const {
  // Where the boat will be when the picture is ready; but it must cover the area now, too.
  const double furthest = margins.height * 0.3 * aim.worldWidth / areaSize.width;
  const double lead = std::min(aim.speed * expectedMs / 1000, furthest);
  tMapAim ahead = aim;
  ahead.centre.y += RoundToInt32(std::cos(aim.course) * lead);
  ahead.centre.x += RoundToInt32(std::sin(aim.course) * lead);
  ahead.centre.WrapX();
  const tSize size = SurfaceSize();
  const tScreenPoint inset(size.width / 2 - areaSize.width / 2,
                           (size.height - areaSize.height) * aim.anchor.y / areaSize.height);
  return ahead.View(areaSize, size, inset);
}

std::optional<tScreenPoint> tMapPicture::ScrollIn(const tViewTransform& view) const {
  const auto centre = view.WorldToScreenIfNear(aim.centre);
  return centre ? std::optional(*centre - aim.anchor) : std::nullopt;
}

bool tMapPicture::Serves(const tViewTransform& view) const {
  constexpr int kLeastTurn = 2;
  // The scale creeps with the latitude; less than a pixel over the area does not show.
  if (std::abs(view.scaleX * aim.worldWidth - (areaSize.width - 1)) > 1 + view.scaleX * 2) {
    return false;
  }
  if (std::abs(std::remainder(aim.rotation - view.rotation, 360)) >= kLeastTurn) return false;
  const auto at = ScrollIn(view);
  const int spareX = margins.width / 2 * 3 / 4, spareY = margins.height / 2 * 3 / 4;
  const tSize size = SurfaceSize();
  return at && at->x >= spareX && at->x + areaSize.width < size.width - spareX && at->y >= spareY &&
         at->y + areaSize.height < size.height - spareY / 2;
}

bool tMapPicture::IsMostlyGone() const {
  constexpr int kColumnCost = 600, kRowCost = 800, kMostCost = 360000;
  const auto at = ScrollIn(shown);
  if (!at) return true;
  const auto outside = [](int from, int length, int whole) {
    return std::max(0, -from) + std::max(0, from + length - whole);
  };
  return outside(at->x, areaSize.width, SurfaceSize().width) * kColumnCost +
             outside(at->y, areaSize.height, SurfaceSize().height) * kRowCost >
         kMostCost;
}

void tMapPicture::Request(const tMapAim& wish) {
  if (areaSize.IsEmpty()) return;
  aim = wish;
  if (!isDirty && !Serves(IsAwaited() ? job->view : shown)) {
    isDirty = true;
    if (aim.isUrgent) Outdate();
  }
  if (isDirty && IsMostlyGone()) Forget();
  Show(isValid || IsAwaited() ? shown : NextView());

  isWanted = isDirty || IsAwaited();
  if (!isDirty || IsAwaited()) return;
  if (isFree) return Submit();
  if (job) DrawJobs().Cancel(job->number, surface);
}

void tMapPicture::Show(const tViewTransform& view) {
  shown = view;
  scroll = ScrollIn(shown).value_or(scroll);
}

void tMapPicture::Outdate() {
  isDirty = true;
  if (job) job->isAwaited = false;
}

void tMapPicture::Forget() {
  Outdate();
  if (job) job->isForgotten = true;
  isValid = false;
  tail.reset();
}

// ---- the plotter

void tMapPicture::Submit() {
  if (!MakeSurface()) return;
  const tPlotRequest request{.window = window,
                             .surface = surface,
                             .secondSurface = {},
                             .view = NextView(),
                             .background = kColourNoMap,
                             .isFromScratch = !isValid,
                             .isPerspective = aim.isPerspective,
                             .area = {areaSize.width, areaSize.height},
                             .showsTrail = aim.showsTrail};
  isFree = isDirty = isWanted = false;
  submittedMs = host::TheClock().Milliseconds();
  job = tJob{DrawJobs().Submit(request), request.view};
}

std::int64_t tMapPicture::AgeMs() const { return host::TheClock().Milliseconds() - submittedMs; }

void tMapPicture::OnPart() {
  if (!job || !DrawJobs().TakePart(job->number) || job->isForgotten) return;
  isValid = true;
  labels.clear();
  Show(job->view);
}

bool tMapPicture::OnDone() {
  constexpr int kStepMs = 100, kLongestMs = 9000;
  if (!job || !DrawJobs().IsDone(job->number)) return false;
  const tJob done = *std::exchange(job, std::nullopt);
  // One that was given up too late is on the surface all the same.
  if (done.isForgotten) return false;
  if (AgeMs() != expectedMs) expectedMs += AgeMs() > expectedMs ? kStepMs : -kStepMs;
  expectedMs = std::clamp(expectedMs, kStepMs, kLongestMs);
  Show(done.view);
  isValid = true;
  labels.clear();
  if (shown.perspective) tDatabaseProxy().TryCopyHitList(window, labels);
  tail.emplace().Restart();
  if (!ScrollIn(shown)) Forget();
  return done.isAwaited;
}

void tMapPicture::OnIdle() {
  if (!IsAwaited()) isFree = true;
}

// ---- drawing

void tMapPicture::FollowBoat(const tBoat& boat) {
  if (tail && aim.showsTrail && !IsAwaited()) tail->Follow(boat, surface, shown);
}

void tMapPicture::Draw(tCanvas& canvas, const tRect& area) const {
  const tScreenPoint corner(area.left, area.top);
  canvas.SetLogicalColor(kSlotFill, kColourNoMap);
  if (!isValid || !canvas.GetSurface()) {
    canvas.DrawBox(area);
  } else if (shown.perspective) {
    shown.WarpPerspective(PixelsOf(surface), scroll, PixelsOf(canvas.GetSurface()), corner, true);
    if (tDisplay::IsNight()) DarkenSky(canvas, area);
    DrawLabels(canvas, area);
  } else {
    canvas.DrawSurface(corner, surface, scroll, areaSize);
  }
}

void tMapPicture::DrawLabels(tCanvas& canvas, const tRect& area) const {
  const tMapFrame frame = Frame(area);
  canvas.PushState();
  for (const tLabelQueueEntry& label : labels) {
    const auto at = frame.FromPicture({label.pixel.x, label.pixel.y});
    if (at && area.Contains(at->x, at->y)) label.Draw(canvas, *at);
  }
  canvas.PopState();
  canvas.SelectIconSet(0);
}
