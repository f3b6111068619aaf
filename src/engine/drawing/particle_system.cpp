/*
 * Emits, moves and draws short-lived particles. Animate moves those in flight and then adds new
 * ones, by the rate and by a burst at the start of each round; Draw and LocalBounds read the same
 * list. Positions are kept in the object's space or, with in_world, in the world's, and Emit, Draw
 * and LocalBounds have to agree on that.
 */
#include "engine/drawing/particle_system.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/base/random.h"
#include "engine/drawing/painter.h"
#include "engine/scene/scene.h"

namespace engine {
namespace {

constexpr int MOST = 1000;  // in one system

float Between(Vec2 range) {
  return range.x + (range.y - range.x) * Random::Shared().Value();
}

// A template, so that const callers such as IsAlive can use it too. The systems are gathered
// before the first call.
template <class System, class Call>
void ForAll(System& system, Call call) {
  std::vector<ParticleSystem*> systems;
  system.Owner().template CollectInChildren<ParticleSystem>(systems);
  for (ParticleSystem* each : systems) call(*each);
}

}  // namespace

void ParticleSystem::Play() {
  ForAll(*this, [](ParticleSystem& each) { each.PlayOwn(); });
}

// Particles in flight stay, and Animate goes on moving them.
void ParticleSystem::StopEmitting() {
  ForAll(*this, [](ParticleSystem& each) { each.emits_ = false; });
}

void ParticleSystem::Clear() {
  ForAll(*this, [](ParticleSystem& each) { each.particles_.clear(); });
}

bool ParticleSystem::IsAlive() const {
  bool alive = false;
  ForAll(*this, [&](const ParticleSystem& each) { alive |= each.emits_ || !each.particles_.empty(); });
  return alive;
}

// Particles from an earlier run are kept; only the clock and the owed share start again.
void ParticleSystem::PlayOwn() {
  time_ = owed_ = 0;
  emits_ = true;
  Emit(burst);
}

void ParticleSystem::OnEnabled() {
  Renderer::OnEnabled();
  if (plays) PlayOwn();
}

void ParticleSystem::OnDisabled() {
  Renderer::OnDisabled();
  // If the owner is still active, the particles and the emitting state are kept.
  if (Owner().IsActive()) return;
  particles_.clear();
  emits_ = false;
}

void ParticleSystem::Animate() {
  const float delta = Scenes::Get().clock.delta;
  // Moving comes first, so that particles born in this frame are not aged until the next.
  Move(delta);
  if (!emits_ && time_ >= duration) return;
  time_ += delta;
  if (emits_) {
    // Fractions carry over: at rate 10 and 0.016 seconds a frame, 0.16 is earned each time, and
    // the seventh frame emits one and keeps 0.12.
    owed_ += rate * delta;
    const float whole = std::floor(owed_);
    owed_ -= whole;
    // Limited before the cast, because a float too large for int has no defined result.
    Emit(static_cast<int>(std::min(whole, static_cast<float>(MOST))));
  }
  if (time_ < duration) return;
  if (loops && emits_) {
    // The overshoot counts towards the next round: 1.02 of 1 second becomes 0.02. A duration of 0
    // is kept from fmod, which would give NaN.
    time_ = duration > 0 ? std::fmod(time_, duration) : 0;
    Emit(burst);
  } else {
    time_ = duration;
    emits_ = false;
  }
}

void ParticleSystem::Emit(int count) {
  const Affine& world = Placement().ToWorld();
  for (int i = 0; i < count && Count() < MOST; ++i) {
    Particle particle;
    particle.position = {Between({-area.x / 2, area.x / 2}), Between({-area.y / 2, area.y / 2})};
    const float angle = (direction + Between({-spread / 2, spread / 2})) * std::numbers::pi_v<float> / 180;
    particle.velocity = Vec2{std::cos(angle), std::sin(angle)} * Between(speed);
    // Draw divides by the life, so it must stay above 0.
    particle.life = std::max(Between(life), 0.01f);
    particle.size = Between(size);
    particle.turn = Between(turn);
    // Converted once at birth, so later movement of the object does not carry the particle along.
    if (in_world) {
      particle.position = world.Point(particle.position);
      particle.velocity = world.Direction(particle.velocity).XY();
      particle.size *= world.x.Length();
    }
    particles_.push_back(particle);
  }
}

void ParticleSystem::Move(float delta) {
  // Stops at 0, as a strong drag in a long frame would otherwise reverse the velocity.
  const float kept = std::max(0.0f, 1 - drag * delta);
  for (Particle& particle : particles_) {
    particle.age += delta;
    particle.velocity = particle.velocity * kept + gravity * delta;
    particle.position += Vec3(particle.velocity * delta);
    particle.angle += particle.turn * delta;
  }
  std::erase_if(particles_, [](const Particle& particle) { return particle.age >= particle.life; });
}

Color ParticleSystem::ColorAt(float share) const {
  if (colors.empty()) return {};
  const float at = share * static_cast<float>(colors.size() - 1);
  // With three colours, a share of 0.75 gives 1.5: halfway from the second to the third. The
  // limits also let a single colour work.
  const auto from = std::min(static_cast<std::size_t>(at), colors.size() - 1);
  return Lerp(colors[from], colors[std::min(from + 1, colors.size() - 1)], at - static_cast<float>(from));
}

void ParticleSystem::Draw(Painter& painter) {
  const Affine world = in_world ? Affine() : Placement().ToWorld();
  for (const Particle& particle : particles_) {
    const float share = particle.age / particle.life;
    const float shown = particle.size * (1 + (end_size - 1) * share);
    if (shown <= 0) continue;
    painter.SetSpace(world * Affine::Place(particle.position, Quat::AngleAxis(particle.angle, {0, 0, 1}), Vec3::One()));
    // The size is the width; the height follows the sprite's proportions.
    const float height = sprite && sprite->Size().x > 0 ? shown * sprite->Size().y / sprite->Size().x : shown;
    const Rect where{-shown / 2, -height / 2, shown, height};
    if (sprite)
      painter.DrawSprite(*sprite, where, ColorAt(share));
    else
      painter.Fill(where, ColorAt(share));
  }
  // The loop set a space for each particle, so the object's own is put back.
  painter.SetSpace(Placement().ToWorld());
}

Rect ParticleSystem::LocalBounds() const {
  // Without particles the limits below would stay at their huge starting values.
  if (particles_.empty()) return {};
  Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
  for (const Particle& particle : particles_) {
    const Vec3 at = in_world ? Placement().PointToLocal(particle.position) : particle.position;
    low = {std::min(low.x, at.x - particle.size), std::min(low.y, at.y - particle.size)};
    high = {std::max(high.x, at.x + particle.size), std::max(high.y, at.y + particle.size)};
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

}  // namespace engine
