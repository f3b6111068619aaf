#include "engine/device/device.h"

#include <SDL.h>

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <cstring>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/drawing/rasterizer.h"
#include "engine/drawing/texture.h"

namespace engine {
namespace {

// Draws a picture's rows with several threads. The caller works too and returns when all are done; helpers
// that wake too late for it are not waited for.
class RowWorkers {
 public:
  struct Job {
    Picture* into = nullptr;
    const DrawTarget* target = nullptr;
    const DrawList* list = nullptr;
  };

  explicit RowWorkers(int helpers) {
    for (int i = 0; i < helpers; ++i) threads_.emplace_back([this] { Help(); });
  }
  ~RowWorkers() {
    {
      std::lock_guard lock(mutex_);
      ends_ = true;
    }
    wake_.notify_all();
    for (std::thread& thread : threads_) thread.join();
  }

  void Run(const Job& job) {
    {
      std::lock_guard lock(mutex_);
      job_ = job;
      next_row_ = 0;
      rows_ = job.into->height;
    }
    wake_.notify_all();
    Work();
    std::unique_lock lock(mutex_);
    done_.wait(lock, [this] { return busy_ == 0; });
  }

 private:
  void Help() {
    std::unique_lock lock(mutex_);
    while (true) {
      wake_.wait(lock, [this] { return ends_ || next_row_ < rows_; });
      if (ends_) return;
      ++busy_;
      lock.unlock();
      Work();
      lock.lock();
      if (--busy_ == 0) done_.notify_one();
    }
  }
  void Work() {
    constexpr int kRowsAtOnce = 24;
    for (int first; (first = next_row_.fetch_add(kRowsAtOnce)) < rows_;)
      Rasterize(*job_.into, *job_.target, *job_.list, first, std::min(rows_, first + kRowsAtOnce));
  }

  std::vector<std::thread> threads_;
  std::mutex mutex_;
  std::condition_variable wake_, done_;
  Job job_;
  int rows_ = 0, busy_ = 0;
  std::atomic<int> next_row_ = 0;
  bool ends_ = false;
};

class MemoryDevice final : public Device {
 public:
  MemoryDevice(int width, int height, SDL_Window* window) : screen_(width, height), window_(window) {}

  void Draw(const DrawTarget& target, const DrawList& list) override {
    Picture& into = target.texture ? target.texture->Change() : screen_;
    if (!workers_) {
      const int cores = int(std::thread::hardware_concurrency());
      workers_ = std::make_unique<RowWorkers>(std::clamp(cores / 2, 1, 4) - 1);
    }
    workers_->Run({&into, &target, &list});
  }

  Picture Read(const Texture* target) override { return target ? target->Pixels() : screen_; }

  void Present() override {
    SDL_Surface* surface = window_ ? SDL_GetWindowSurface(window_) : nullptr;
    if (!surface) return;
    SDL_LockSurface(surface);
    SDL_ConvertPixels(std::min(surface->w, screen_.width), std::min(surface->h, screen_.height),
                      SDL_PIXELFORMAT_XRGB8888, screen_.pixels.data(), screen_.width * 4, surface->format->format,
                      surface->pixels, surface->pitch);
    SDL_UnlockSurface(surface);
    SDL_UpdateWindowSurface(window_);
  }

  void Resize(int width, int height) override { screen_ = Picture(width, height, 0xff000000); }

 private:
  Picture screen_;
  SDL_Window* window_;
  std::unique_ptr<RowWorkers> workers_;
};

std::unique_ptr<Device>& Current() {
  static std::unique_ptr<Device> device;
  return device;
}

}  // namespace

Device& Device::Get() {
  if (!Current()) Current() = InMemory(1334, 750);
  return *Current();
}

void Device::Set(std::unique_ptr<Device> device) {
  Current() = std::move(device);
}

std::unique_ptr<Device> Device::InMemory(int width, int height, SDL_Window* shown_in) {
  return std::make_unique<MemoryDevice>(width, height, shown_in);
}

std::unique_ptr<Texture> Texture::Target(int width, int height) {
  auto texture = std::make_unique<Texture>(Picture(width, height));
  texture->is_target_ = true;
  return texture;
}

const Texture& Texture::White() {
  static const Texture white(Picture(1, 1, 0xffffffff));
  return white;
}

}  // namespace engine
