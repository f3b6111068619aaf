#include "world/locations/object_animation.h"

#include "assets/assets.h"
#include "common/object_tree.h"
#include "core/log.h"
#include "core/text/format.h"
#include "engine/base/error.h"
#include "engine/motion/animator.h"
#include "engine/motion/clip_player.h"
#include "world/locations/location_object.h"

namespace game {
namespace {

ObjectState::Clips ThenIdle(ObjectState::Clips clips, const ObjectState& state) {
  clips.insert(clips.end(), state.idle.begin(), state.idle.end());
  return clips;
}

void ForEachMember(auto& state, auto visit) {
  visit("name", state.name);
  visit("idle", state.idle);
  visit("click", state.click);
  visit("spawn", state.spawn);
  visit("destroy", state.destroy);
  visit("spawn_vfx", state.spawn_vfx);
  visit("destroy_vfx", state.destroy_vfx);
}

}  // namespace

bool ReadValue(const Data& data, const FieldScope& scope, ObjectState& value) {
  std::size_t read = 0;
  ForEachMember(value, [&](const char* name, auto& member) {
    if (!data[name].IsNone() && ReadValue(data[name], scope, member)) ++read;
  });
  return data.IsRecord() && read == data.Members().size();
}

Data WriteValue(const FieldScope& scope, const ObjectState& value) {
  Data record = Data::Record();
  ForEachMember(value, [&](const char* name, const auto& member) { record.Put(name, WriteValue(scope, member)); });
  return record;
}

void ObjectAnimation::OnCreated() {
  if (auto* animator = Owner().Get<Animator>()) animator->SetSource({});
  if (!states.empty()) return;
  Log::Error("Object " + GetFullPath(Owner()) + " don't have default state in ObjectAnimation!");
  states.emplace_back().name = "default";
}

void ObjectAnimation::OnEnabled() {
  if (is_watcher_due && !play.IsRunning()) play = StartRoutine(WatchPlayback());
}

void ObjectAnimation::Start() {
  if (player) UpdatePlayState();
}

void ObjectAnimation::PlayIdle() {
  const ObjectState* state = BeginPlaying();
  if (state && !state->idle.empty()) Play(state->idle);
}

void ObjectAnimation::PlayClick() {
  if (const ObjectState* state = BeginPlaying()) Play(ThenIdle(state->click, *state));
}

void ObjectAnimation::PlaySpawn() {
  const ObjectState* state = BeginPlaying();
  if (!state) return;
  current_vfx_type = VFX::SPAWN;
  Play(ThenIdle(state->spawn, *state));
}

void ObjectAnimation::PlayDestroy() {
  const ObjectState* state = BeginPlaying();
  if (!state) return;
  current_vfx_type = VFX::DESTROY;
  if (state->destroy.empty())
    Owner().SetActive(false);
  else
    Play(state->destroy);
}

void ObjectAnimation::Play(const ObjectState::Clips& clips) {
  EnablePlayer();
  player->Stop();
  if (clips.empty()) return;
  try {
    Queue(clips);
    player->Sample();  // or the look before it would be seen for another frame
    UpdatePlayState();
  } catch (const std::exception& error) {
    Log::Error(Format("Exception {0} at {1}", {error.what(), Owner().Name()}));
    throw;
  }
}

void ObjectAnimation::Queue(const ObjectState::Clips& clips) {
  for (const std::string& path : clips) {
    if (player->Find(path)) continue;
    auto clip = Assets::LoadRawAsset<AnimationClip>(path);
    if (!clip) throw Error("Asset " + path + " not found");
    player->AddClip(std::move(clip), path);
  }
  for (const std::string& path : clips)
    player->Queue(path, &path == &clips.front() ? QueueMode::Now : QueueMode::AfterOthers);
}

int ObjectAnimation::GetState() const {
  const auto* object = Owner().GetInParents<LocationObject>();
  return object ? std::max(object->state, 0) : default_state;
}

ObjectState* ObjectAnimation::CurrentState() {
  const auto index = std::size_t(GetState());
  return index < states.size() ? &states[index] : nullptr;
}

LazyVFX* ObjectAnimation::GetVFX() {
  ObjectState* state = CurrentState();
  if (!state) return nullptr;
  return current_vfx_type == VFX::DESTROY ? &state->destroy_vfx : &state->spawn_vfx;
}

bool ObjectAnimation::HaveVFX() {
  const LazyVFX* vfx = GetVFX();
  return vfx && vfx->IsSet();
}

bool ObjectAnimation::IsAtRest() const {
  return player && !player->IsPlaying();
}

ObjectState* ObjectAnimation::BeginPlaying() {
  EnablePlayer();
  return CurrentState();
}

void ObjectAnimation::EnablePlayer() {
  play.Stop();
  is_watcher_due = false;
  if (!player) {
    player = &AddComponentOnce<ClipPlayer>(Owner());
    player->plays_automatically = false;
  }
  player->SetEnabled(true);
}

void ObjectAnimation::UpdatePlayState() {
  play.Stop();
  is_watcher_due = true;
  if (Owner().IsActive()) play = StartRoutine(WatchPlayback());
}

Task<void> ObjectAnimation::WatchPlayback() {
  SetCulling(Culling::MovesOnlySeen);
  while (player->IsPlaying()) co_await NextFrame{};
  player->SetEnabled(false);
  is_watcher_due = false;
  SetCulling(Culling::OnlySeen);
}

void ObjectAnimation::SetCulling(Culling culling) const {
  if (auto* animator = Owner().Get<Animator>()) animator->culling = culling;
}

}  // namespace game
