// Input is the state of pointer, touches, wheel and keys, fixed for the whole frame.
//
// Whatever happens is queued, by the window or by a script, and NextFrame takes it in. An edge is true for
// exactly one frame; a press and its release never share one, so that the game sees both. Points count from
// the bottom left.
#pragma once

#include <deque>
#include <string>
#include <vector>

#include "engine/base/math.h"

namespace engine {

enum class TouchPhase { Began, Moved, Stationary, Ended, Cancelled };

struct Touch {
  int id = 0;
  Vec2 position;
  Vec2 delta;
  TouchPhase phase = TouchPhase::Began;
};

enum class Key { Back, Enter, Erase, Delete, Left, Right, Up, Down, Home, End, Tab, Report };

class Input {
 public:
  static Input& Get();

  Vec2 PointerPosition() const { return pointer_; }
  // `button` is the mouse's, 0 the primary one; the first touch counts as that.
  bool ButtonWentDown(int button = 0) const { return went_down_ & 1u << button; }
  bool ButtonIsDown(int button = 0) const { return is_down_ & 1u << button; }
  bool ButtonWentUp(int button = 0) const { return went_up_ & 1u << button; }
  const std::vector<Touch>& Touches() const { return touches_; }
  Vec2 Wheel() const { return wheel_; }
  bool WentDown(Key key) const;
  bool BackWentDown() const { return WentDown(Key::Back); }
  const std::string& TypedText() const { return typed_; }
  // Composition is what an input method is still putting together; it stays until the input method changes it, or types
  // it.
  const std::string& Composition() const { return composition_; }

  void MovePointer(Vec2 position);
  void PressButton(int button = 0);
  void ReleaseButton(int button = 0);
  void MoveTouch(int id, Vec2 position);
  void BeginTouch(int id, Vec2 position);
  void EndTouch(int id, Vec2 position, bool cancelled = false);
  void TurnWheel(Vec2 steps);
  void PressKey(Key key);
  void TypeText(std::string text);
  void Compose(std::string text);

  // NextFrame takes in what was queued, up to what must wait for the next frame. The seconds are those that have passed
  // since the last one.
  void NextFrame(float seconds = 1.f / 60);
  void Reset();

 private:
  struct Happening {
    enum Kind {
      Move,
      Press,
      Release,
      Begin,
      MoveTouch,
      End,
      Cancel,
      Wheel,
      KeyDown,
      Text,
      Composed
    } kind;  // pointers first
    int id = 0;
    Vec2 at;
    std::string text;
  };
  bool Take(const Happening& happening);  // false if it has to wait
  void TakeTouch(const Happening& happening);
  void SetButton(int button, bool down);
  void TurnOnGently(float seconds);

  Vec2 pointer_;
  unsigned went_down_ = 0, is_down_ = 0, went_up_ = 0;
  bool has_edge_ = false;
  std::vector<Touch> touches_;
  Vec2 wheel_, wheel_left_;  // in this frame, and in those that follow
  unsigned keys_ = 0;
  std::string typed_, composition_;
  std::deque<Happening> queue_;
};

}  // namespace engine
