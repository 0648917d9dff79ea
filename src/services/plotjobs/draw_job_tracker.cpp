#include "services/plotjobs/draw_job_tracker.h"

#include <algorithm>
#include <limits>
#include <optional>

#include "services/eventgen/event_generator.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/system_event.h"

namespace {

constexpr std::size_t kRememberedDone = 5;

}  // namespace

void tDrawJobTracker::Hold() {
  const auto guard = Guard();
  ++pages;
}

void tDrawJobTracker::Release() {
  const auto guard = Guard();
  if (pages == 0 || --pages > 0) return;
  if (!waiting.empty()) takesResults = false;
  waiting.clear();
  parts.clear();
}

int tDrawJobTracker::Submit(const tPlotRequest& request) {
  trail->HoldPoints();
  auto guard = Guard();
  const auto isOlder = [&](const tJob& job) { return job.request.surface == request.surface; };
  std::erase_if(waiting, isOlder);
  std::erase_if(parts, isOlder);
  const int number = nextNumber;
  nextNumber = number == std::numeric_limits<std::int16_t>::max() ? 0 : number + 1;
  waiting.push_back({number, request});
  guard.unlock();
  painter->Draw(number, request, EventGenerator().Address());
  return number;
}

void tDrawJobTracker::Cancel(int job, const tSharedHandle& surface) {
  painter->Cancel(job, surface);
}

bool tDrawJobTracker::TakePart(int job) {
  const auto guard = Guard();
  return std::erase_if(parts, [&](const tJob& part) { return part.number == job; }) > 0;
}

bool tDrawJobTracker::IsDone(int job) const {
  const auto guard = Guard();
  return std::ranges::count(done, job) > 0;
}

bool tDrawJobTracker::IsReady() const {
  const auto guard = Guard();
  return takesResults;
}

tDrawJobTracker::tResult tDrawJobTracker::Result(int window) const {
  const auto guard = Guard();
  return window >= 0 && window < kMapWindows ? results[static_cast<std::size_t>(window)]
                                             : tResult{};
}

void tDrawJobTracker::Keep(int window, const tResult& result) {
  if (window >= 0 && window < kMapWindows) results[static_cast<std::size_t>(window)] = result;
}

std::optional<tPlotRequest> tDrawJobTracker::End(int number) {
  const auto job = std::ranges::find(waiting, number, &tJob::number);
  if (job == waiting.end()) return std::nullopt;
  const tPlotRequest request = job->request;
  waiting.erase(job);
  return request;
}

void tDrawJobTracker::OnDone(const tPlotDone& notice) {
  auto guard = Guard();
  const auto picture = End(notice.job);
  const bool isNews = picture && takesResults;
  if (picture) Keep(notice.window, {notice.flags, notice.steps});
  if (isNews) {
    done.push_back(notice.job);
    if (done.size() > kRememberedDone) done.pop_front();
  }
  guard.unlock();
  if (isNews) System().PostEvent(kPlotDoneEvent);
  TellIfIdle(picture && picture->showsTrail ? &*picture : nullptr);
}

void tDrawJobTracker::OnPart(const tPlotPart& notice) {
  auto guard = Guard();
  const auto job = std::ranges::find(waiting, notice.job, &tJob::number);
  if (job == waiting.end()) return;
  Keep(notice.window, {notice.flags, notice.steps});
  if (!takesResults) return;
  parts.push_back(*job);
  guard.unlock();
  System().PostEvent(kPlotPartEvent);
}

void tDrawJobTracker::OnCancelled(const tPlotCancelled& notice) {
  auto guard = Guard();
  End(notice.job);
  guard.unlock();
  TellIfIdle(nullptr);
}

void tDrawJobTracker::TellIfIdle(const tPlotRequest* picture) {
  auto guard = Guard();
  if (!waiting.empty()) return;
  takesResults = true;
  guard.unlock();
  trail->DrawPoints(picture);
  System().PostEvent(kPlotIdleEvent);
}

tDrawJobTracker& DrawJobs() {
  static auto& tracker = *new tDrawJobTracker;
  return tracker;
}

void StartDrawJobs() {
  auto& mail = EventGenerator().mail;
  mail.Handle<tPlotDone>([](auto& notice) { DrawJobs().OnDone(notice); });
  mail.Handle<tPlotPart>([](auto& notice) { DrawJobs().OnPart(notice); });
  mail.Handle<tPlotCancelled>([](auto& notice) { DrawJobs().OnCancelled(notice); });
}
