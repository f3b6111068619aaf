// Texture is a picture as the drawing device keeps it. Changing its pixels means saying so.
#pragma once

#include <cstdint>
#include <memory>
#include <utility>

#include "engine/drawing/draw_list.h"
#include "engine/drawing/picture.h"

namespace engine {

class Texture {
 public:
  explicit Texture(Picture picture) : picture_(std::move(picture)) {}
  // Target makes a texture that a device draws into.
  static std::unique_ptr<Texture> Target(int width, int height);
  Texture(const Texture&) = delete;
  Texture& operator=(const Texture&) = delete;

  int Width() const { return picture_.width; }
  int Height() const { return picture_.height; }
  const Picture& Pixels() const { return picture_; }
  Picture& Change();
  // IsClear is true for a target into which nothing has been drawn. It has no pixels yet, for many are never seen.
  bool IsClear() const { return picture_.pixels.empty(); }
  // Version differs between any two textures, and between any two states of one.
  std::uint64_t Version() const { return version_; }
  bool IsTarget() const { return is_target_; }

  // A target that may wait is drawn only if somebody needs its pixels in the same frame. Whoever shows it point for
  // point draws what was painted for it instead.
  bool may_wait = false;
  bool waits = false;
  DrawPass painted;
  void WaitWith(DrawPass& pass) { std::swap(painted, pass), waits = true; }
  void DrawWaiting();

  static const Texture& White();

  // DeviceCopy is what a device made of the texture; it goes with the texture.
  struct DeviceCopy {
    virtual ~DeviceCopy() = default;
  };
  mutable std::unique_ptr<DeviceCopy> device_copy;

 private:
  static inline std::uint64_t last_version_ = 0;

  Picture picture_;
  std::uint64_t version_ = ++last_version_;
  bool is_target_ = false;
};

}  // namespace engine
