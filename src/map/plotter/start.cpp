#include "map/plotter/start.h"

#include "map/plotter/map_items.h"
#include "map/plotter/plotter.h"
#include "services/plotjobs/draw_job_tracker.h"

void StartPlotter() {
  AddMapItems();
  DrawJobs().SetPainter(&Plotter().jobs);
}
