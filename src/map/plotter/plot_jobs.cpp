#include "map/plotter/plot_jobs.h"

#include <limits>
#include <mutex>

#include "graphics/canvas.h"
#include "graphics/graphics.h"
#include "kernel/mailbox.h"
#include "services/plotjobs/plot_mail.h"

namespace {

/** With the layers below these codes a picture is worth a first look. */
constexpr int kFirstLooks[] = {280, 400};
/** From here on layers are not part of the second surface's picture. */
constexpr int kSnapshotBefore = 2000;

bool IsBetween(int finished, int next, int code) { return finished < code && next >= code; }
bool HasFirstLook(int finished, int next) {
  return std::ranges::any_of(kFirstLooks,
                             [&](int code) { return IsBetween(finished, next, code); });
}

/** The first layer, and those after it that the same handler can draw before anybody looks. */
std::vector<int> NextOrder(const tPlotLayers::tHandlers& layers) {
  const auto& [first, handler] = *layers.begin();
  std::vector<int> order;
  for (const auto& [layer, another] : layers) {
    const bool isLookedAt = HasFirstLook(first, layer) || IsBetween(first, layer, kSnapshotBefore);
    if (another != handler || isLookedAt) break;
    order.push_back(layer);
  }
  return order;
}

tSize SizeOf(const tSharedHandle& surface) { return tDrawState::Of(surface)->pixmap.Size(); }

void Fill(const tSharedHandle& surface, int logicalColour) {
  tCanvas canvas;
  canvas.Attach(surface);
  const tRect all = tRect::At({}, canvas.GetSize());
  canvas.SetClipRect(all);
  canvas.SetLogicalColor(kSlotFill, logicalColour);
  canvas.DrawBox(all);
}

void Copy(const tSharedHandle& from, const tSharedHandle& to, bool keyed = false) {
  tCanvas canvas;
  canvas.Attach(to);
  canvas.SetClipRect(tRect::At({}, canvas.GetSize()));
  canvas.SetColor(kSlotLine, kLineSlotColour);
  canvas.SetColor(kSlotFill, kFillSlotColour);
  canvas.DrawSurface({}, from, {}, canvas.GetSize(), keyed);
}

}  // namespace

tPlotJobs::tJob* tPlotJobs::Find(const tSharedHandle& surface) {
  for (tJob& job : jobs) {
    if (job.request.surface == surface) return &job;
  }
  return nullptr;
}

void tPlotJobs::Draw(int number, const tPlotRequest& request, const tMailAddress& replyTo) {
  if (!request.surface) {
    Post<tPlotDone>(replyTo, number, request.window);
    return;
  }
  std::lock_guard lock(mutex);
  tJob* job = Find(request.surface);
  const tSharedHandle second = job ? job->request.secondSurface : request.secondSurface;
  if (!job) job = &jobs.emplace_back();
  job->number = number;
  job->request = request;
  job->request.secondSurface = second;
  job->replyTo = replyTo;
  if (job->state == tState::Running) CancelLayer(*job);
  if (job->state != tState::Queued) job->state = tState::Restarting;
  if (jobs.front().state == tState::Queued) Proceed();
}

void tPlotJobs::Cancel(int number, const tSharedHandle& surface) {
  std::lock_guard lock(mutex);
  tJob* job = Find(surface);
  if (!job || job->number != number) return;
  if (job->state == tState::Queued || job->state == tState::Cancelled) return;
  job->state = tState::Cancelled;
  CancelLayer(*job);
}

void tPlotJobs::OnLayerDone(const tLayerDoneMessage& done) {
  std::lock_guard lock(mutex);
  if (jobs.empty() || jobs.front().ticket != done.ticket) return;
  tJob& job = jobs.front();
  if (job.state == tState::Running) {
    job.flags |= done.flags;
    FinishLayers(job);
  } else if (job.state == tState::Cancelled) {
    Post<tPlotCancelled>(job.replyTo, job.number, job.request.window);
    jobs.pop_front();
  }
  Proceed();
}

void tPlotJobs::Proceed() {
  while (!jobs.empty()) {
    tJob& job = jobs.front();
    if (job.state != tState::Running) BeginRun(job);
    while (!job.layers.empty()) {
      if (SendLayers(job)) return;
      FinishLayers(job);  // nobody will say so
    }
    Present(job);
    Post<tPlotDone>(job.replyTo, job.number, job.request.window, job.flags, job.steps);
    jobs.pop_front();
  }
}

void tPlotJobs::BeginRun(tJob& job) {
  if (job.state == tState::Queued) {
    const tSize size = SizeOf(job.request.surface);
    job.backBuffer = tGraphics::CreateSurface(size);
    if (job.request.secondSurface) job.snapshot = tGraphics::CreateSurface(size);
  }
  job.state = tState::Running;
  job.layers = PlotLayers().Handlers();
  job.isPresented = false;
  job.flags = 0;
  job.steps = 1;
  Fill(job.backBuffer, job.request.background);
  Fill(job.snapshot, job.request.background);
}

bool tPlotJobs::SendLayers(tJob& job) {
  std::vector<int> layers = NextOrder(job.layers);
  job.ordered = static_cast<int>(layers.size());
  job.ticket = {static_cast<std::int16_t>(nextDrawId++), static_cast<std::int16_t>(layers[0])};
  const auto message = MakeRef<tDrawLayerMessage>(tLayerOrder{
      .ticket = job.ticket,
      .layers = std::move(layers),
      .window = job.request.window,
      .backBuffer = job.backBuffer,
      .snapshotBuffer = job.snapshot,
      .target = job.request.surface,
      .view = job.request.view,
      .replyTo = address,
      .isProgressive = job.request.isFromScratch,
  });
  return message && Send(job.layers.begin()->second, message) == kDone;
}

void tPlotJobs::FinishLayers(tJob& job) {
  int finished = 0;
  for (int i = 0; i < job.ordered; ++i) finished = job.layers.extract(job.layers.begin()).key();
  const int next = job.layers.empty() ? std::numeric_limits<int>::max() : job.layers.begin()->first;
  job.steps += job.ordered;
  if (IsBetween(finished, next, kSnapshotBefore)) Copy(job.backBuffer, job.snapshot);
  if (job.request.isFromScratch && !job.layers.empty() && HasFirstLook(finished, next)) {
    Present(job);
    Post<tPlotPart>(job.replyTo, job.number, job.request.window, job.flags, job.steps);
  }
}

void tPlotJobs::CancelLayer(const tJob& job) {
  Post<tCancelLayerMessage>(job.layers.begin()->second, job.ticket);
}

void tPlotJobs::Present(tJob& job) {
  const bool keyed = job.isPresented;
  Copy(job.backBuffer, job.request.surface, keyed);
  Copy(job.layers.empty() ? job.snapshot : job.backBuffer, job.request.secondSurface, keyed);
  job.isPresented = true;
}
