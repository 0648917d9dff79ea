#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <optional>
#include <vector>

#include "services/plotjobs/plot_mail.h"
#include "services/plotjobs/plot_request.h"

/** The map pictures that are being drawn for pages. A page submits a job and hears by events how it
 *  goes: kPlotPartEvent (TakePart tells whether it is for this page), kPlotDoneEvent (IsDone), and
 *  kPlotIdleEvent when no job is left. Only the newest job of a surface counts.
 *
 *  For any task. */
class tDrawJobTracker {
 public:
  static constexpr int kMapWindows = 6;

  /** A map page opens; and goes. Results of jobs that outlive the last page are dropped. */
  void Hold();
  void Release();

  /** The number of the job. */
  int Submit(const tPlotRequest& request);
  void Cancel(int job, const tSharedHandle& surface);
  /** True once for each part that is ready. */
  bool TakePart(int job);
  /** Of the last jobs that were done. */
  bool IsDone(int job) const;
  /** No older job can come between: pages may create their surfaces at once. */
  bool IsReady() const;

  /** What the last picture of a map window gave. */
  struct tResult {
    std::uint8_t flags = 0;
    int steps = 0;
  };
  tResult Result(int window) const;

  void OnDone(const tPlotDone& notice);
  void OnPart(const tPlotPart& notice);
  void OnCancelled(const tPlotCancelled& notice);

  /** Before the tasks start; null puts the quiet one back. */
  void SetPainter(tPlotPainter* other) { painter = other ? other : &noPainter; }
  void SetTrailPen(tTrailPen* other) { trail = other ? other : &noTrail; }
  tPlotPainter& Painter() const { return *painter; }

 private:
  struct tJob {
    int number;
    tPlotRequest request;
  };

  void Keep(int window, const tResult& result);
  /** Takes a job off the list; nothing when it is none of those that count. */
  std::optional<tPlotRequest> End(int number);
  /** When no job is left, the trail goes on, in the picture if there is one. */
  void TellIfIdle(const tPlotRequest* picture);

  tPlotPainter noPainter, *painter = &noPainter;
  tTrailPen noTrail, *trail = &noTrail;
  int nextNumber = 0;
  int pages = 0;
  bool takesResults = true;
  std::vector<tJob> waiting;
  std::vector<tJob> parts;
  std::deque<int> done;
  std::array<tResult, kMapWindows> results{};
};

tDrawJobTracker& DrawJobs();

/** Before the tasks start. */
void StartDrawJobs();
