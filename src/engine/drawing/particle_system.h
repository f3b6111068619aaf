// ParticleSystem throws small pictures about: sparks, dust, confetti.
//
// It emits for its duration, over and over if it loops. Its time reaches the duration and stays there, unless
// it loops: then it starts again at 0. Particles that fly when it stops emitting live on to their end.
#pragma once

#include <vector>

#include "engine/drawing/renderer.h"
#include "engine/drawing/sprite.h"

namespace engine {

class ParticleSystem : public Renderer {
 public:
  static constexpr const char* NAME = "particles";

  // These functions include the systems below this one.
  void Play();  // from the start
  void StopEmitting();
  void Clear();          // its particles are gone at once
  bool IsAlive() const;  // emits, or has particles

  float Time() const { return time_; }
  bool IsEmitting() const { return emits_; }
  int Count() const { return static_cast<int>(particles_.size()); }

  void Draw(Painter& painter) override;
  Rect LocalBounds() const override;

  static void Fields(auto& field) {
    Renderer::Fields(field);
    field("sprite", &ParticleSystem::sprite);
    field("duration", &ParticleSystem::duration);
    field("loop", &ParticleSystem::loops);
    field("plays", &ParticleSystem::plays);
    field("rate", &ParticleSystem::rate);
    field("burst", &ParticleSystem::burst);
    field("life", &ParticleSystem::life);
    field("area", &ParticleSystem::area);
    field("direction", &ParticleSystem::direction);
    field("spread", &ParticleSystem::spread);
    field("speed", &ParticleSystem::speed);
    field("gravity", &ParticleSystem::gravity);
    field("drag", &ParticleSystem::drag);
    field("size", &ParticleSystem::size);
    field("end_size", &ParticleSystem::end_size);
    field("turn", &ParticleSystem::turn);
    field("colors", &ParticleSystem::colors);
    field("in_world", &ParticleSystem::in_world);
  }

  Ref<Sprite> sprite;
  float duration = 1;  // seconds of one round
  bool loops = false;
  bool plays = true;  // by itself, whenever it is enabled
  float rate = 10;    // particles a second
  int burst = 0;      // at the start of each round
  // Each particle draws its own value from these ranges.
  Vec2 life{0.5f, 1};                                     // seconds
  Vec2 speed{1, 2};                                       // units a second
  Vec2 size{0.2f, 0.3f};                                  // units
  Vec2 turn;                                              // degrees a second
  Vec2 area;                                              // they start anywhere in a rectangle of this size
  float direction = 90;                                   // degrees from the right, counterclockwise
  float spread = 360;                                     // around the direction
  Vec2 gravity;                                           // units a second, every second
  float drag = 0;                                         // share of the speed lost every second
  float end_size = 0;                                     // at the end of its life, as a share of its size
  std::vector<Color> colors{{1, 1, 1, 1}, {1, 1, 1, 0}};  // over its life, at equal distances
  bool in_world = false;                                  // those that fly stay behind when the object moves

  void OnEnabled() override;
  void OnDisabled() override;
  void Animate() override;

 private:
  struct Particle {
    Vec3 position;
    Vec2 velocity;
    float age = 0, life = 1, size = 1, angle = 0, turn = 0;
  };
  void PlayOwn();
  void Emit(int count);
  void Move(float delta);
  Color ColorAt(float share) const;

  std::vector<Particle> particles_;
  float time_ = 0;
  float owed_ = 0;  // particles that the rate has earned
  bool emits_ = false;
};

}  // namespace engine
