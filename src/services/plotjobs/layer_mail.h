#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "core/geo/view_transform.h"
#include "kernel/message.h"

/** A map picture is made of layers, drawn in the order of their codes, each by the task that has
 *  entered its mailbox for the code:
 *
 *      PlotLayers().RegisterLayerHandler(400, mailbox.Address());
 *
 *  The handler gets a tDrawLayerMessage, draws into its back buffer, and sends one tLayerDoneMessage
 *  to `replyTo`; also when a tCancelLayerMessage made it stop early. No picture goes on without it.
 *  Layers that follow each other come in one order, since tasks take long to wait for each other. */

/** Which order a message is about: the drawing, and the first layer. */
struct tLayerTicket {
  std::int16_t drawId = 0;
  std::int16_t layer = 0;
  bool operator==(const tLayerTicket&) const = default;
};

struct tLayerOrder {
  tLayerTicket ticket = {};
  std::vector<int> layers = {};
  int window = 0;  // number of the map window
  tSharedHandle backBuffer = {};
  /** What the second surface of the job will show; empty without one. */
  tSharedHandle snapshotBuffer = {};
  tSharedHandle target = {};
  tViewTransform view = {};
  tMailAddress replyTo = {};
  /** The user sees the picture before it is finished. */
  bool isProgressive = false;
};

struct tDrawLayerMessage : tMessageOf<tComponent::Plotter, 9> {
  explicit tDrawLayerMessage(tLayerOrder order) : order(std::move(order)) {}
  tLayerOrder order;
};

struct tCancelLayerMessage : tMessageOf<tComponent::Plotter, 10> {
  explicit tCancelLayerMessage(tLayerTicket ticket) : ticket(ticket) {}
  tLayerTicket ticket;
};

/** The flags of all layers together are those of the picture. */
constexpr std::uint8_t kOverZoomed = 1;

struct tLayerDoneMessage : tMessageOf<tComponent::Plotter, 11> {
  explicit tLayerDoneMessage(tLayerTicket ticket, std::uint8_t flags = 0)
      : ticket(ticket), flags(flags) {}
  tLayerTicket ticket;
  std::uint8_t flags;
};

/** Who draws which layer. For any task, also before the `Plotter` runs. */
class tPlotLayers {
 public:
  using tHandlers = std::map<int, tMailAddress>;

  /** A code has one handler, the newest. */
  void RegisterLayerHandler(int layer, const tMailAddress& handler);
  /** Nothing when the code is somebody else's by now. */
  void UnregisterLayerHandler(int layer, const tMailAddress& handler);
  tHandlers Handlers() const;

 private:
  tHandlers handlers;  // under the kernel lock
};

tPlotLayers& PlotLayers();
