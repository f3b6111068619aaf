// Meters for developers' tools, and the start of the device's performance tuner. None of them reports anything.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "core/device/device_facts.h"
#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/component.h"

namespace game {

// PerfStats has the frame rate over the last few seconds.
class PerfStats final : public Component {
 public:
  using MeasureFPSCallback = std::function<void(const PerfStats&)>;
  static constexpr float update_interval = 3;

  struct PerfData {
    std::int64_t total_allocated_memory = 0, alloc_mem_avg = 0, managed_heap_size = 0;  // bytes
    float FPS = 0;
    float frame_time_min = 0, frame_time_max = 0, frame_time_avg = 0;
  };

  void Update() override;

  // Each interval between Begin and End leaves a sample.
  void Begin();
  PerfData Finish();
  // MeasureFPS calls back at the end of the first whole interval after the delay.
  void MeasureFPS(MeasureFPSCallback callback, float delay);

  // Frame times are in milliseconds; while there are no samples they are those of the present frame.
  float frame_time_min() const;
  float frame_time_max() const;
  float frame_time_avg() const;
  std::int64_t alloc_mem_avg() const;

  float FPS = 0;
  float avg_delta_time = 0;
  float measureDelay = 0;  // seconds before it begins

 private:
  void EndInterval(float delta);
  std::vector<float> FrameTimesMs() const;

  float timeleft = update_interval;
  float accum = 0, delta_accum = 0;
  std::int32_t frames = 0;

  bool is_started = false;
  std::vector<float> frame_time_data;
  std::vector<std::int64_t> alloc_mem_data;

  MeasureFPSCallback on_fps_measure;
  float fps_measure_delay = 0;
  bool fps_measure_scheduled = false;
};

struct PerfMemory {
  struct MemoryInfo {  // -1: unknown
    std::int32_t UsedSizeKb = -1, AvailableSizeKb = -1;
  };

  static MemoryInfo GetInfo() { return {.UsedSizeKb = GetAndroidTotalPss()}; }
  static std::int32_t GetAndroidTotalPss() { return DeviceFacts::ProportionalSetKb(); }  // other systems count it, too
};

struct PerfExternalUtils {
  static Task<void> Init();
};

}  // namespace game
