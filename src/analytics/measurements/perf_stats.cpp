#include "analytics/measurements/perf_stats.h"

#include <algorithm>
#include <numeric>

#include "analytics/channels/outside_service.h"
#include "common/settings.h"
#include "core/device/device_facts.h"
#include "engine/scene/scene.h"

namespace game {

void PerfStats::Update() {
  const Clock& clock = Scenes::Get().clock;
  if (clock.delta <= 0) return;  // the game stands still
  if (measureDelay > 0) measureDelay -= clock.delta;
  if (measureDelay > 0) return;
  timeleft -= clock.delta;
  accum += clock.scale / clock.delta;
  delta_accum += clock.delta;
  fps_measure_delay -= clock.delta;
  ++frames;
  if (timeleft <= 0) EndInterval(clock.delta);
}

void PerfStats::EndInterval(float delta) {
  FPS = std::exchange(accum, 0.f) / float(frames);
  avg_delta_time = std::exchange(delta_accum, 0.f) / float(frames);
  frames = 0;
  timeleft = update_interval;
  if (std::exchange(fps_measure_scheduled, false))
    std::exchange(on_fps_measure, nullptr)(*this);
  else
    fps_measure_scheduled = on_fps_measure && fps_measure_delay <= 0;
  if (!is_started) return;
  frame_time_data.push_back(delta);
  alloc_mem_data.push_back(DeviceFacts::HeapBytesInUse());
}

void PerfStats::Begin() {
  frame_time_data.clear();
  alloc_mem_data.clear();
  is_started = true;
}

PerfStats::PerfData PerfStats::Finish() {
  is_started = false;
  return {.total_allocated_memory = DeviceFacts::HeapBytesInUse(),
          .alloc_mem_avg = alloc_mem_avg(),
          .managed_heap_size = DeviceFacts::HeapBytesReserved(),
          .FPS = FPS,
          .frame_time_min = frame_time_min(),
          .frame_time_max = frame_time_max(),
          .frame_time_avg = frame_time_avg()};
}

void PerfStats::MeasureFPS(MeasureFPSCallback callback, float delay) {
  on_fps_measure = std::move(callback);
  fps_measure_delay = delay;
  fps_measure_scheduled = false;
}

std::vector<float> PerfStats::FrameTimesMs() const {
  std::vector<float> times = frame_time_data.empty() ? std::vector{Scenes::Get().clock.delta} : frame_time_data;
  for (float& time : times) time *= 1000;
  return times;
}

float PerfStats::frame_time_min() const {
  return std::ranges::min(FrameTimesMs());
}

float PerfStats::frame_time_max() const {
  return std::ranges::max(FrameTimesMs());
}

float PerfStats::frame_time_avg() const {
  const std::vector<float> times = FrameTimesMs();
  return std::reduce(times.begin(), times.end()) / float(times.size());
}

std::int64_t PerfStats::alloc_mem_avg() const {
  if (alloc_mem_data.empty()) return 0;
  return std::reduce(alloc_mem_data.begin(), alloc_mem_data.end()) / std::ssize(alloc_mem_data);
}

Task<void> PerfExternalUtils::Init() {
  if (!Settings::ANDROID_PERFORMANCE_TUNER_ENABLED) co_return;
  co_await NextFrame{};
  OutsideServices::Send(OutsideService::PerformanceTuner, {"start", "", {}});
}

}  // namespace game
