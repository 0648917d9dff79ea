#pragma once

#include <list>

#include "kernel/mutex.h"
#include "services/plotjobs/layer_mail.h"
#include "services/plotjobs/plot_request.h"

/** Makes pictures of layers (services/plotjobs/layer_mail.h): one job at a time, in the order in
 *  which they came, at most one for each surface. A picture grows out of sight and is copied to its
 *  surface when it is finished; one that is drawn from scratch also twice on the way.
 *
 *  Never waits for a layer: each done message takes the job a step on. For any task. */
class tPlotJobs final : public tPlotPainter {
 public:
  /** Where handlers send their done messages; before the first job. */
  void SetAddress(const tMailAddress& mailbox) { address = mailbox; }

  /** A job that is running on the surface begins anew, and only its new number is told. */
  void Draw(int number, const tPlotRequest& request, const tMailAddress& replyTo) override;
  /** A job that has not begun is drawn all the same. */
  void Cancel(int number, const tSharedHandle& surface) override;
  void OnLayerDone(const tLayerDoneMessage& done);

 private:
  enum class tState { Queued, Running, Restarting, Cancelled };
  struct tJob {
    tState state = tState::Queued;
    int number = 0;
    tPlotRequest request;
    tMailAddress replyTo;

    tSharedHandle backBuffer, snapshot;
    tPlotLayers::tHandlers layers;  // still to be finished; the first ones are being drawn
    int ordered = 0;                // so many
    tLayerTicket ticket;
    bool isPresented = false;
    std::uint8_t flags = 0;
    int steps = 0;
  };

  tJob* Find(const tSharedHandle& surface);
  /** Goes on until a handler has a layer to draw, or no job is left. */
  void Proceed();
  static void BeginRun(tJob& job);
  bool SendLayers(tJob& job);
  static void FinishLayers(tJob& job);
  static void CancelLayer(const tJob& job);
  static void Present(tJob& job);

  tMutex mutex{tLockRank::Service};
  std::list<tJob> jobs;  // only the first can have begun
  tMailAddress address;
  std::uint16_t nextDrawId = 0;
};
