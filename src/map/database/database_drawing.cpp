#include <mutex>

#include "kernel/mailbox.h"
#include "map/database/map_database.h"
#include "map/database/map_read_lock.h"
#include "map/database/render/layer_drawing.h"
#include "map/database/render/map_outlines.h"
#include "map/database/render/marked_objects.h"
#include "map/database/render/view_maps.h"
#include "map/database/vector_charts.h"

namespace {

void DrawPrepared(tMapDrawJob& job) {
  switch (job.Layer()) {
    case kChartAreasLayer:
    case kChartLinesLayer:
    case kChartTextsLayer:
    case kChartOutlinesLayer:
    case kChartSymbolsLayer:
      if (kMapData.Load().source == kVectorCharts) VectorCharts().DrawLayer(job);
      return;
    case kLowOutlinesLayer:
    case kHighOutlinesLayer:
      return DrawMapOutlines(job);
    case kMarkedObjectsLayer:
      DrawRouteObjects(job);
      return DrawOverlayIcons(job);
    default:
      return DrawLayer(job);
  }
}

}  // namespace

void tMapDatabase::QueueDrawJob(tLayerOrder order) {
  auto job = std::make_unique<tMapDrawJob>(std::move(order));
  const std::lock_guard lock(mutex);
  jobs.push_back(std::move(job));
  hasJobs.Set(1);
}

void tMapDatabase::CancelDrawJob(const tLayerTicket& ticket) {
  const std::lock_guard lock(mutex);
  for (const auto& job : jobs) {
    if (job->ticket == ticket) job->isCancelled = true;
  }
}

tMapDrawJob* tMapDatabase::FirstJob() const {
  const std::lock_guard lock(mutex);
  return jobs.empty() ? nullptr : jobs.front().get();
}

void tMapDatabase::FinishFirstJob() {
  std::unique_ptr<tMapDrawJob> finished;  // goes when the lock is free again
  const std::lock_guard lock(mutex);
  finished = std::move(jobs.front());
  jobs.pop_front();
}

void tMapDatabase::RunDrawing() {
  for (;;) {
    hasJobs.Wait();
    while (tMapDrawJob* job = FirstJob()) {
      std::uint8_t flags = 0;
      for (const int layer : job->layers) {
        job->GoOnWith(layer);
        flags |= Draw(*job);  // soon over once the job is cancelled
      }
      const tRef<tMessage> done = MakeRef<tLayerDoneMessage>(job->ticket, flags);
      const tMailAddress plotter = job->replyTo;
      FinishFirstJob();  // the next picture may need the memory of its surfaces
      if (done) Send(plotter, done);
    }
  }
}

std::uint8_t tMapDatabase::Draw(tMapDrawJob& job) {
  tMapViewSlot& slot = job.slot;
  const std::lock_guard lock(slot.mutex);
  const tMapReadGuard guard;
  if (job.Layer() == kPrepareViewLayer) {
    PrepareViewMaps(job);
  } else if (!slot.isPrepared) {
    const tSize size = job.canvas.GetSize();
    job.canvas.SetLogicalColor(kSlotFill, kColourNoMap);
    job.canvas.DrawBox(0, 0, size.width - 1, size.height - 1);
  } else if (!job.isCancelled) {
    DrawPrepared(job);
  }
  if (job.Layer() >= kMarkedObjectsLayer || job.isCancelled) slot.maps->reader.CloseFiles();
  return slot.isOverZoomed && !slot.hasReservedSection ? kOverZoomed : 0;
}
