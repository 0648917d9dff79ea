#include "services/plotjobs/layer_mail.h"

#include "core/kernel_lock.h"

void tPlotLayers::RegisterLayerHandler(int layer, const tMailAddress& handler) {
  tKernelLock lock;
  handlers[layer] = handler;
}

void tPlotLayers::UnregisterLayerHandler(int layer, const tMailAddress& handler) {
  tKernelLock lock;
  const auto found = handlers.find(layer);
  if (found != handlers.end() && found->second == handler) handlers.erase(found);
}

tPlotLayers::tHandlers tPlotLayers::Handlers() const {
  tKernelLock lock;
  return handlers;
}

tPlotLayers& PlotLayers() {
  static auto& layers = *new tPlotLayers;
  return layers;
}
