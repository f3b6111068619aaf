/*
 * Runs the game frame by frame: Step advances the clock, leads components, tweens and tasks
 * through a fixed order of hooks, and frees what was destroyed. Enlist puts components into the
 * lists of their steps; Run sorts a list when needed, calls one hook on it and drops those that no
 * longer run. What is destroyed waits in queues in work_ until DestroyWhatLeft. One Scenes exists
 * at a time, and Get finds it.
 */
#include "engine/scene/scene.h"

#include <algorithm>
#include <bit>

#include "engine/base/error.h"
#include "engine/base/heartbeat.h"
#include "engine/base/log.h"
#include "engine/motion/animation.h"
#include "engine/scene/scene_work.h"

namespace engine {
namespace {

Scenes* running = nullptr;
constexpr float SHORTEST_FRAME = 0.0001f;

}  // namespace

Scenes::Scenes() {
  if (running) throw Error("Scenes are running already");
  running = this;
  work_ = std::make_unique<Work>();
  lasting_ = &Create("lasting");
  active_ = &Create("main");
}

Scenes::~Scenes() {
  work_->tasks.emplace();  // ends those that wait while all that they use is still there
  for (const auto& scene : scenes_)
    for (std::size_t i = scene->roots_.size(); i-- > 0;) scene->roots_[i]->Destroy();
  // The destroyed hooks run here, while running and work_ are still set, so they can call Get().
  DestroyWhatLeft();
  work_.reset();
  running = nullptr;
}

Scenes& Scenes::Get() {
  if (!running) throw Error("No scenes are running");
  return *running;
}

void Scenes::Work::Enlist(Component& component) {
  if (!component.started_ && !component.start_queued_) {
    component.start_queued_ = true;
    starts.push_back(&component);
  }
  // Only steps that the type has and that don't list the component yet are added, so enlisting
  // twice makes no second entry.
  unsigned missing = component.type_->steps & ~component.listed_;
  component.listed_ |= missing;
  while (missing) {
    auto& list = steps[static_cast<std::size_t>(std::countr_zero(missing))];
    // Clears the lowest set bit: 0b1010 gives list 1, and the 0b1000 that is left gives list 3.
    missing &= missing - 1;
    if (!list.components.empty() && list.components.back()->order_ > component.order_) list.in_order = false;
    list.components.push_back(&component);
  }
}

void Scenes::Work::Run(FrameStep step, void (Component::*hook)(), const char* name) {
  auto& list = steps[static_cast<std::size_t>(std::countr_zero(static_cast<unsigned>(step)))];
  const auto by_order = [](const Component* a, const Component* b) { return a->order_ < b->order_; };
  if (!list.in_order) std::sort(list.components.begin(), list.components.end(), by_order);
  list.in_order = true;
  const bool after_start = step == STEP_FIXED || step == STEP_UPDATE || step == STEP_LATE;
  // Hooks may enlist components and so grow the list. With the count taken first and access by
  // index, newcomers wait for the next pass and a reallocation breaks nothing.
  const std::size_t count = list.components.size();
  bool idle = false;
  for (std::size_t i = 0; i < count; ++i) {
    Component& component = *list.components[i];
    if (!component.running_)
      idle = true;
    else if (component.started_ || !after_start)
      component.Call(hook, name);
  }
  if (!idle) return;
  // running_ is asked again, since a later hook may have set a component running that was idle in
  // the loop. Clearing the bit lets Enlist add a dropped component again.
  std::erase_if(list.components, [step](Component* component) {
    if (component->running_) return false;
    component->listed_ &= ~static_cast<unsigned>(step);
    return true;
  });
}

void Scenes::Step(float seconds) {
  seconds = std::max(seconds, SHORTEST_FRAME);
  // A long frame is cut for the game but not for real_time: with longest_frame at 0.1, a frame of
  // 2 seconds adds 2 to real_time and 0.1 to unscaled_time.
  const float delta = std::min(seconds, clock.longest_frame);
  ++clock.frame;
  frames_begun.fetch_add(1, std::memory_order_relaxed);
  clock.real_time += seconds;
  clock.unscaled_delta = delta;
  clock.unscaled_time = static_cast<float>(work_->unscaled_time += delta);
  clock.delta = delta * clock.scale;
  clock.time = static_cast<float>(work_->time += clock.delta);

  RunFixedSteps();
  RunStarts();
  work_->Run(STEP_UPDATE, &Component::Update, "Update");
  work_->tweens.Step(clock.delta);
  work_->tasks->Step();
  work_->Run(STEP_ANIMATE, &Component::Animate, "Animate");
  SendAnimationEvents();
  work_->Run(STEP_LATE, &Component::LateUpdate, "LateUpdate");
  work_->Run(STEP_BEFORE_DRAW, &Component::BeforeDraw, "BeforeDraw");
  if (draw) draw();
  work_->Run(STEP_END_OF_FRAME, &Component::EndOfFrame, "EndOfFrame");
  work_->tasks->StepEndOfFrame();
  DestroyWhatLeft();
}

// At scale 0 the fixed step is 0 as well, and none runs.
void Scenes::RunFixedSteps() {
  if (clock.fixed_step <= 0) return;
  // From 0, a delta of 0.05 with a step of 0.02 gives two runs and leaves 0.01 for the next frame.
  // The step is tested again because FixedUpdate may set the scale to 0, and taking away 0 would
  // never end the loop.
  for (work_->fixed_time += clock.delta; clock.fixed_step > 0 && work_->fixed_time >= clock.fixed_step;) {
    work_->fixed_time -= clock.fixed_step;
    work_->Run(STEP_FIXED, &Component::FixedUpdate, "FixedUpdate");
  }
}

void Scenes::RunStarts() {
  auto& starts = work_->starts;
  auto& starting = work_->starting;
  while (!starts.empty()) {
    // Start may enlist more components; they go into the emptied starts and get their turn in the
    // next round, still within this frame.
    std::swap(starts, starting);
    std::sort(starting.begin(), starting.end(), [](auto* a, auto* b) { return a->order_ < b->order_; });
    for (std::size_t i = 0; i < starting.size(); ++i) {
      Component& component = *starting[i];
      component.start_queued_ = false;
      if (!component.running_ || component.started_) continue;
      component.started_ = true;
      if (component.type_->steps & STEP_START) component.Call(&Component::Start, "Start");
    }
    starting.clear();
  }
}

void Scenes::SetTimeScale(float scale) {
  clock.scale = std::max(scale, 0.0f);  // time doesn't run backwards
  // The step shrinks with time, so slow motion keeps its fixed steps per frame: at scale 0.5, a
  // frame of 0.05 gives a delta of 0.025 and a step of 0.01, two runs as at full speed.
  clock.fixed_step = 0.02f * clock.scale;
}

Scene& Scenes::Create(std::string name) {
  return *scenes_.emplace_back(std::make_unique<Scene>(std::move(name)));
}

Scene* Scenes::FindScene(std::string_view name) const {
  for (const auto& scene : scenes_)
    if (scene->Name() == name) return scene.get();
  return nullptr;
}

void Scenes::Move(SceneObject& root, Scene& scene) {
  if (root.parent_) throw Error("Object " + root.Path() + " has a parent and can't change scenes");
  // Within one scene, push_back would grow the very vector that place points into.
  if (root.scene_ == &scene) return;
  auto& from = root.scene_->roots_;
  const auto place = from.begin() + root.SiblingIndex();
  scene.roots_.push_back(std::move(*place));
  from.erase(place);
  root.scene_ = &scene;
}

void Scenes::SurviveSceneLoads(SceneObject& root) {
  Move(root, *lasting_);
}

void Scenes::Unload(Scene& scene) {
  for (std::size_t i = 0; i < scene.roots_.size(); ++i) scene.roots_[i]->Destroy();
  work_->left_scenes.push_back(&scene);
  if (active_ != &scene) return;
  // The newest scene that is neither lasting nor leaving takes over; if there is none, a new
  // "main" does.
  const auto other = std::find_if(scenes_.rbegin(), scenes_.rend(), [&](const auto& candidate) {
    return candidate.get() != lasting_ &&
           std::count(work_->left_scenes.begin(), work_->left_scenes.end(), candidate.get()) == 0;
  });
  active_ = other != scenes_.rend() ? other->get() : &Create("main");
}

SceneObject* Scenes::Find(std::string_view path) const {
  // "Canvas/Panel/Title" looks for an active root "Canvas" and hands it "Panel/Title". The first
  // such root decides, even if another root of that name has the rest.
  const std::size_t slash = path.find('/');
  const std::string_view name = path.substr(0, slash);
  if (name.empty()) return nullptr;
  for (const auto& scene : scenes_)
    for (const auto& root : scene->Roots())
      if (root->IsActive() && root->Name() == name)
        return slash == path.npos ? root.get() : root->Find(path.substr(slash + 1));
  if (slash != path.npos) return nullptr;
  for (const auto& scene : scenes_)
    for (const auto& root : scene->Roots())
      if (SceneObject* found = root->FindActive(name)) return found;
  return nullptr;
}

void Scenes::Pause(bool paused) {
  // Components are gathered before any hook runs, and running_ is asked just before each call,
  // since an earlier hook may have stopped a component.
  std::vector<Component*> components;
  Collect(components);
  const auto hook = paused ? &Component::OnPause : &Component::OnResume;
  for (Component* component : components)
    if (component->running_) component->Call(hook, "OnPause");
}

void Scenes::Quit() {
  if (std::exchange(has_quit_, true)) return;
  std::vector<Component*> components;
  Collect(components);
  for (Component* component : components)
    if (component->running_) component->Call(&Component::OnQuit, "OnQuit");
}

// The destroyed hooks may destroy more. Memory goes last, when nothing points at it any more.
void Scenes::DestroyWhatLeft() {
  auto& objects = work_->left_objects;
  auto& components = work_->left_components;
  if (objects.empty() && components.empty() && work_->left_scenes.empty()) return;
  const auto end = [](Component& component) {
    // The flag falls before the call, so a component that is reached both by itself and through
    // its object gets OnDestroyed once.
    if (std::exchange(component.created_, false)) component.Call(&Component::OnDestroyed, "OnDestroyed");
  };
  const std::function<void(SceneObject&)> end_below = [&](SceneObject& object) {
    if (!object.IsGone()) object.Leave();  // joined a parent that had been destroyed before
    for (std::size_t i = 0; i < object.components_.size(); ++i) end(*object.components_[i]);
    for (std::size_t i = 0; i < object.children_.size(); ++i) end_below(*object.children_[i]);
  };
  for (std::size_t o = 0, c = 0; o < objects.size() || c < components.size();) {
    while (c < components.size()) end(*components[c++]);
    while (o < objects.size()) end_below(*objects[o++]);
  }

  const auto gone = [](const Component* component) { return component->IsGone(); };
  for (auto& list : work_->steps) std::erase_if(list.components, gone);
  std::erase_if(work_->starts, gone);

  const auto take = [](auto& owners, const auto* owned) {
    const auto place = std::find_if(owners.begin(), owners.end(), [&](const auto& o) { return o.get() == owned; });
    auto taken = std::move(*place);
    owners.erase(place);
    return taken;
  };
  // All are taken from their owners before any is freed, because taking one asks its owner_ or its
  // Siblings(), and those may belong to another that is dying.
  std::vector<std::unique_ptr<SceneObject>> dead_objects;
  std::vector<std::unique_ptr<Component>> dead_components;
  for (Component* component : components) dead_components.push_back(take(component->owner_->components_, component));
  for (SceneObject* object : objects) dead_objects.push_back(take(object->Siblings(), object));
  components.clear();
  objects.clear();
  dead_components.clear();
  dead_objects.clear();
  // Scenes go last, since the roots taken out above were held by them.
  for (Scene* scene : std::exchange(work_->left_scenes, {})) take(scenes_, scene);
}

}  // namespace engine
