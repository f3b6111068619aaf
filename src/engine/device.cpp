/*
 * Keeps the current drawing device and provides one that rasterizes into pictures in memory. Draw
 * splits the target's rows among a few threads and returns when the picture is complete; Present
 * then copies the screen picture to the SDL window, if there is one. The device in use lives in a
 * single static slot that Get fills on demand and Set replaces.
 */
#include "engine/device.h"

#include <SDL.h>

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <cstring>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/rasterizer.h"
#include "engine/texture.h"

namespace engine {
namespace {

// Shares the rows of a picture among threads. The caller works too and returns when all are done.
class RowWorkers {
 public:
  // The calling thread isn't counted here. With 0 helpers Run still works, and the caller does all
  // rows.
  explicit RowWorkers(int helpers) {
    for (int i = 0; i < helpers; ++i) threads_.emplace_back([this] { Help(); });
  }
  // ends_ is set under the mutex so that a helper can't miss it between its check and its sleep.
  // The threads must be joined before the members they use go away.
  ~RowWorkers() {
    {
      std::lock_guard lock(mutex_);
      ends_ = true;
    }
    wake_.notify_all();
    for (std::thread& thread : threads_) thread.join();
  }

  // Handles one call at a time: the fields describe a single round. Only a pointer to the work is
  // kept, which is enough because Run doesn't return before the helpers are done with it.
  void Run(int rows, const std::function<void(int first, int end)>& work) {
    constexpr int kRowsAtOnce = 32;
    {
      std::lock_guard lock(mutex_);
      work_ = &work;
      rows_ = rows;
      next_row_ = 0;
      busy_ = int(threads_.size());
      // The new round number is what lets helpers through, so the rest of the round is set under
      // the same lock.
      ++round_;
    }
    wake_.notify_all();
    Work(kRowsAtOnce);
    std::unique_lock lock(mutex_);
    // Having no rows left isn't enough: a helper may still be drawing its last ones, or may not
    // have woken yet.
    done_.wait(lock, [this] { return busy_ == 0; });
  }

 private:
  void Help() {
    // Each helper remembers the round it last served, so a stray wake-up doesn't make it work
    // twice.
    for (int seen = 0;;) {
      {
        std::unique_lock lock(mutex_);
        wake_.wait(lock, [&] { return ends_ || round_ != seen; });
        if (ends_) return;
        seen = round_;
      }
      Work(32);
      std::lock_guard lock(mutex_);
      if (--busy_ == 0) done_.notify_one();
    }
  }
  // Threads take rows from a shared counter. With 100 rows they get 0-32, 32-64, 64-96 and 96-100,
  // the end being exclusive; the next number, 128, ends the loop.
  void Work(int rows_at_once) {
    for (int first; (first = next_row_.fetch_add(rows_at_once)) < rows_;)
      (*work_)(first, std::min(rows_, first + rows_at_once));
  }

  std::vector<std::thread> threads_;
  std::mutex mutex_;
  std::condition_variable wake_, done_;
  const std::function<void(int, int)>* work_ = nullptr;
  int rows_ = 0, busy_ = 0, round_ = 0;
  std::atomic<int> next_row_ = 0;
  bool ends_ = false;
};

class MemoryDevice final : public Device {
 public:
  MemoryDevice(int width, int height, SDL_Window* window) : screen_(width, height), window_(window) {}

  void Draw(const DrawTarget& target, const DrawList& list) override {
    Picture& into = target.texture ? target.texture->Change() : screen_;
    // The threads start with the first drawing. 8 hardware threads give 4 - 1 = 3 helpers; an
    // unknown count of 0 gives none.
    if (!workers_)
      workers_ =
          std::make_unique<RowWorkers>(std::clamp(int(std::thread::hardware_concurrency()) / 2, 1, 4) - 1);
    const std::function<void(int, int)> work = [&](int first, int end) {
      Rasterize(into, target, list, first, end);
    };
    workers_->Run(into.height, work);
  }

  Picture Read(const Texture* target) override { return target ? target->Pixels() : screen_; }

  void Present() override {
    // The surface is fetched anew each time, because SDL makes the old one invalid when the window
    // is resized.
    SDL_Surface* surface = window_ ? SDL_GetWindowSurface(window_) : nullptr;
    if (!surface) return;
    SDL_LockSurface(surface);
    // If the sizes differ, the common part at the top left is copied without scaling.
    SDL_ConvertPixels(std::min(surface->w, screen_.width), std::min(surface->h, screen_.height),
                      SDL_PIXELFORMAT_XRGB8888, screen_.pixels.data(), screen_.width * 4,
                      surface->format->format, surface->pixels, surface->pitch);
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

// The former device is destroyed here, so references that Get gave out before must not be used any
// more.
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
