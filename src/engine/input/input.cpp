#include "engine/input/input.h"

#include <algorithm>
#include <cmath>

namespace engine {

Input& Input::Get() {
  static Input input;
  return input;
}

bool Input::WentDown(Key key) const {
  return keys_ >> unsigned(key) & 1;
}

void Input::MovePointer(Vec2 position) {
  queue_.push_back({Happening::Move, 0, position, {}});
}
void Input::PressButton(int button) {
  queue_.push_back({Happening::Press, button, {}, {}});
}
void Input::ReleaseButton(int button) {
  queue_.push_back({Happening::Release, button, {}, {}});
}
void Input::MoveTouch(int id, Vec2 position) {
  queue_.push_back({Happening::MoveTouch, id, position, {}});
}
void Input::BeginTouch(int id, Vec2 position) {
  queue_.push_back({Happening::Begin, id, position, {}});
}
void Input::EndTouch(int id, Vec2 position, bool cancelled) {
  queue_.push_back({cancelled ? Happening::Cancel : Happening::End, id, position, {}});
}
void Input::TurnWheel(Vec2 steps) {
  queue_.push_back({Happening::Wheel, 0, steps, {}});
}
void Input::PressKey(Key key) {
  queue_.push_back({Happening::KeyDown, int(key), {}, {}});
}
void Input::TypeText(std::string text) {
  queue_.push_back({Happening::Text, 0, {}, std::move(text)});
}

void Input::Compose(std::string text) {
  queue_.push_back({Happening::Composed, 0, {}, std::move(text)});
}

void Input::Reset() {
  *this = Input();
}

void Input::NextFrame(float seconds) {
  went_down_ = went_up_ = keys_ = 0;
  has_edge_ = false;
  wheel_ = {};
  typed_.clear();
  std::erase_if(touches_,
                [](const Touch& t) { return t.phase == TouchPhase::Ended || t.phase == TouchPhase::Cancelled; });
  for (Touch& touch : touches_) {
    touch.phase = TouchPhase::Stationary;
    touch.delta = {};
  }
  while (!queue_.empty() && Take(queue_.front())) queue_.pop_front();
  TurnOnGently(seconds);
}

// A wheel turns by notches, and what it moves would jump. So each is spread over some tenths of a second.
void Input::TurnOnGently(float seconds) {
  constexpr float PACE = 17, LEAST = 0.01f;  // at a larger pace it comes to rest sooner
  wheel_left_ += wheel_;
  wheel_ = wheel_left_.SqrLength() < LEAST * LEAST ? wheel_left_ : wheel_left_ * (1 - std::exp(-PACE * seconds));
  wheel_left_ -= wheel_;
}

// After a press or release nothing else moves in that frame: the game finds both where they happened.
bool Input::Take(const Happening& happening) {
  const bool is_pointer = happening.kind <= Happening::Cancel;
  if (is_pointer && has_edge_) return false;
  switch (happening.kind) {
    case Happening::Move: pointer_ = happening.at; break;
    case Happening::Press: SetButton(happening.id, true); break;
    case Happening::Release: SetButton(happening.id, false); break;
    case Happening::Begin:
    case Happening::MoveTouch:
    case Happening::End:
    case Happening::Cancel: TakeTouch(happening); break;
    case Happening::Wheel: wheel_ += happening.at; break;
    case Happening::KeyDown: keys_ |= 1u << happening.id; break;
    case Happening::Text:
      typed_ += happening.text;
      composition_.clear();
      break;
    case Happening::Composed: composition_ = happening.text; break;
  }
  return true;
}

void Input::SetButton(int button, bool down) {
  const unsigned bit = 1u << std::clamp(button, 0, 7);
  if (bool(is_down_ & bit) == down) return;
  is_down_ ^= bit;
  (down ? went_down_ : went_up_) |= bit;
  has_edge_ = true;
}

void Input::TakeTouch(const Happening& happening) {
  auto touch = std::find_if(touches_.begin(), touches_.end(), [&](const Touch& t) { return t.id == happening.id; });
  if (happening.kind == Happening::Begin) {
    if (touch != touches_.end()) return;
    touch = touches_.insert(touches_.end(), {happening.id, happening.at, {}, TouchPhase::Began});
    has_edge_ = true;
  } else if (touch == touches_.end()) {
    return;
  } else {
    touch->delta += happening.at - touch->position;
    touch->position = happening.at;
    touch->phase = happening.kind == Happening::End      ? TouchPhase::Ended
                   : happening.kind == Happening::Cancel ? TouchPhase::Cancelled
                                                         : TouchPhase::Moved;
    has_edge_ = happening.kind != Happening::MoveTouch;
  }
  if (touch != touches_.begin()) return;
  // The first finger moves the pointer and holds the primary button.
  pointer_ = happening.at;
  if (happening.kind != Happening::MoveTouch) SetButton(0, happening.kind == Happening::Begin);
}

}  // namespace engine
