/*
 * Draws passes into pictures in memory, shows them in a window if there is one, and holds the
 * current device. Draw turns the passes into shapes, has the picture's DamageTracker compare them
 * with what it has, and rasterizes only the damaged boxes, with helper threads when they are
 * large. For the screen these boxes gather in unseen_ until Present copies them to the window's
 * surface. The functions of Texture at the end make targets and draw those that wait.
 */
#include "engine/device/device.h"

#include <SDL.h>
#include <pthread.h>

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <functional>
#include <memory>
#include <mutex>
#include <string_view>
#include <thread>
#include <utility>
#include <vector>

#include "engine/drawing/damage_tracker.h"
#include "engine/drawing/rasterizer.h"
#include "engine/drawing/texture.h"

namespace engine {
namespace {

// Workers share out jobs among threads. The caller works too and returns when all are done; helpers that wake too late
// for it are not waited for.
class Workers {
 public:
  ~Workers() {
    {
      std::lock_guard lock(mutex_);
      ends_ = true;
    }
    wake_.notify_all();
    for (std::thread& thread : threads_) thread.join();
  }

  // job_ points to the caller's function, which may be gone once Run returns, so Run waits until
  // busy_ is 0. One Run at a time, and none from inside a job. With 8 hardware threads there are 8
  // / 2 - 1 = 3 helpers; with 2 there are none and the caller does everything.
  void Run(int count, const std::function<void(int)>& job) {
    if (threads_.empty()) {
      const int helpers = std::clamp(int(std::thread::hardware_concurrency()) / 2, 1, 4) - 1;
      for (int i = 0; i < helpers; ++i) threads_.emplace_back([this] { Help(); });
    }
    {
      std::lock_guard lock(mutex_);
      job_ = &job;
      next_ = 0;
      count_ = count;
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
      wake_.wait(lock, [this] { return ends_ || next_ < count_; });
      if (ends_) return;
      // Counted under the same lock under which jobs were seen to be left. So Run either finds
      // this helper busy, or the jobs are used up and the helper sleeps on.
      ++busy_;
      lock.unlock();
      Work();
      lock.lock();
      if (--busy_ == 0) done_.notify_one();
    }
  }
  void Work() {
    for (int job; (job = next_.fetch_add(1)) < count_;) (*job_)(job);
  }

  std::vector<std::thread> threads_;
  std::mutex mutex_;
  std::condition_variable wake_, done_;
  const std::function<void(int)>* job_ = nullptr;
  int count_ = 0, busy_ = 0;
  std::atomic<int> next_ = 0;
  bool ends_ = false;
};

// In a fork the object is built anew without being destroyed first: its destructor would join
// threads that don't exist there.
Workers& TheHelpers() {
  static Workers helpers;
  // A forked copy of the program has none of the threads.
  [[maybe_unused]] static const int to_forks = pthread_atfork(nullptr, nullptr, [] { std::construct_at(&helpers); });
  return helpers;
}

class MemoryDevice final : public Device {
 public:
  MemoryDevice(int width, int height, SDL_Window* window) : window_(window) {
    // X takes the picture as it is. Through a card that is only imitated, showing it would cost more than drawing it.
    if (window && std::string_view(SDL_GetCurrentVideoDriver()) == "x11")
      SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
    Resize(width, height);
  }

  void Draw(Texture* into, std::span<const DrawPass> passes) override {
    Texture& picture = into ? *into : *screen_;
    const int width = picture.Width(), height = picture.Height();
    const DrawPass ground{.width = width, .height = height, .clears = true, .background = {0, 0, 0, into ? 0.f : 1.f}};
    shapes_.clear();
    AppendShapes(ground, width, height, shapes_);
    for (const DrawPass& pass : passes) AppendShapes(pass, width, height, shapes_);

    if (!picture.device_copy) picture.device_copy = std::make_unique<DamageTracker>(width, height);
    auto& tracker = dynamic_cast<DamageTracker&>(*picture.device_copy);
    // An unchanged picture ends here, before Change raises its version. Shapes outside the damage
    // are dropped only after Compare, which has to see the full list.
    const auto damage = tracker.Compare(shapes_);
    if (damage.empty()) return;
    std::erase_if(shapes_, [&](const Shape& shape) { return !tracker.HasDamaged(shape.box); });
    DrawShapes(picture.Change(), damage);
    if (into || !window_) return;
    for (const PixelBox& box : damage) unseen_.push_back({box.left, box.top, box.Width(), box.Height()});
  }

  Picture Read(const Texture* target) override {
    const Texture& texture = target ? *target : *screen_;
    return texture.IsClear() ? Picture(texture.Width(), texture.Height()) : texture.Pixels();
  }

  void Present() override {
    SDL_Surface* surface = window_ ? SDL_GetWindowSurface(window_) : nullptr;
    if (!surface || screen_->IsClear()) return;
    // SDL leaves userdata to the program. A surface that this device hasn't filled yet lacks its
    // mark, and then the whole screen must be copied, not just the latest damage.
    if (std::exchange(surface->userdata, this) != this) PresentAgain();  // it is new, as after a change of size
    const SDL_Rect whole{0, 0, std::min(surface->w, screen_->Width()), std::min(surface->h, screen_->Height())};
    // Cuts the parts to what screen and window share. With a screen 1334 wide and a window 1000
    // wide, a part at 900 of width 200 shrinks to 100, and one at 1100 is dropped.
    std::erase_if(unseen_, [&](SDL_Rect& part) { return !SDL_IntersectRect(&part, &whole, &part); });
    const Picture& picture = screen_->Pixels();
    for (const SDL_Rect& part : unseen_) {
      auto* const to =
          static_cast<char*>(surface->pixels) + part.y * surface->pitch + part.x * surface->format->BytesPerPixel;
      SDL_ConvertPixels(part.w, part.h, SDL_PIXELFORMAT_XRGB8888, &picture.At(part.x, part.y), picture.width * 4,
                        surface->format->format, to, surface->pitch);
    }
    if (!unseen_.empty()) SDL_UpdateWindowSurfaceRects(window_, unseen_.data(), int(unseen_.size()));
    unseen_.clear();
  }

  void PresentAgain() override { unseen_ = {{0, 0, screen_->Width(), screen_->Height()}}; }

  void Resize(int width, int height) override { screen_ = Texture::Target(width, height); }

 private:
  // Threads draw into one picture at once, so the boxes must not overlap. A box of 400 * 300 has
  // 120,000 pixels and gets help; one of 300 * 300 is drawn here.
  void DrawShapes(Picture& into, std::span<const PixelBox> boxes) {
    const auto draw = [&](int i) { Rasterize(into, boxes[std::size_t(i)], shapes_); };
    const int count = int(boxes.size());
    int pixels = 0;
    for (const PixelBox& box : boxes) pixels += box.Width() * box.Height();
    constexpr int WORTH_HELP = 100'000;  // fewer are drawn sooner than others are woken
    if (pixels >= WORTH_HELP) return TheHelpers().Run(count, draw);
    for (int i = 0; i < count; ++i) draw(i);
  }

  std::unique_ptr<Texture> screen_;
  SDL_Window* window_;
  std::vector<SDL_Rect> unseen_;  // what of the screen the window doesn't show yet
  std::vector<Shape> shapes_;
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
  Picture clear;
  clear.width = width;
  clear.height = height;
  auto texture = std::make_unique<Texture>(std::move(clear));
  texture->is_target_ = true;
  return texture;
}

// waits is taken back before Draw, so a call that comes here again during it does nothing.
void Texture::DrawWaiting() {
  if (std::exchange(waits, false)) Device::Get().Draw(this, {&painted, 1});
}

// The version rises at each call, which makes the graphics card's device upload the pixels again.
// Ask for the picture only to write to it.
Picture& Texture::Change() {
  version_ = ++last_version_;
  if (IsClear()) picture_ = Picture(picture_.width, picture_.height);
  return picture_;
}

const Texture& Texture::White() {
  static const Texture white(Picture(1, 1, 0xffffffff));
  return white;
}

}  // namespace engine
