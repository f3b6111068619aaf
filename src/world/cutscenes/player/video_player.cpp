/*
 * Stands in for video playback on a desktop: it is never prepared, and answers each request to
 * prepare with an error.
 */
#include "world/cutscenes/player/video_player.h"

#include <utility>

#include "engine/scene/scene_object.h"

namespace game {
namespace {

class DesktopVideoPlayer final : public VideoPlayer {
 public:
  void Load(const std::string&, Camera&) override { is_asked = false; }
  void Prepare() override { is_asked = true; }
  bool IsPrepared() const override { return false; }
  void Seek(double) override {}

  void Update() override {
    // Prepare only notes the request and Update raises the error later, so a subscriber is never
    // called from inside Prepare. Clearing the flag first gives one error for each request.
    if (std::exchange(is_asked, false)) OnError();
  }

 private:
  bool is_asked = false;
};

}  // namespace

VideoPlayer& VideoPlayer::On(SceneObject& object) {
  VideoPlayer* existing = object.Get<VideoPlayer>();
  return existing ? *existing : object.Add<DesktopVideoPlayer>();
}

}  // namespace game
