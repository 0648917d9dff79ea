#pragma once

#include <optional>

#include "kernel/message.h"
#include "map/database/chart_questions.h"

/** The mail of the `Database` service. Its clients write it through tDatabaseProxy. */

struct tRescanRequest : tMessageOf<tComponent::Database, 12> {};
struct tLayerRescanRequest : tMessageOf<tComponent::Database, 14> {};

/** To those who listen for scans: before each, and after it. */
struct tScanStateMessage : tMessageOf<tComponent::Database, 20> {
  tScanStateMessage(int key, std::int32_t generation, bool isScanning)
      : key(key), generation(generation), isScanning(isScanning) {}
  int key;
  /** Scans before this one. */
  std::int32_t generation;
  bool isScanning;
};

template <int code, class tQuestion>
struct tChartRequest : tRequestOf<tComponent::Database, code> {
  explicit tChartRequest(tQuestion question) : question(std::move(question)) {}
  tQuestion question;
};

template <int code, class T>
struct tChartReply : tMessageOf<tComponent::Database, code> {
  explicit tChartReply(std::optional<T> answer) : answer(std::move(answer)) {}
  std::optional<T> answer;
};

using tChartZoomRequest = tChartRequest<10008, tChartZoomQuery>;
using tChartZoomReply = tChartReply<9, double>;
using tChartDetailsRequest = tChartRequest<10009, tSharedHandle>;
using tChartDetailsReply = tChartReply<10, tChartDetails>;
using tChartPointsRequest = tChartRequest<10010, tSharedHandle>;
using tChartPointsReply = tChartReply<11, tChartDetails>;
