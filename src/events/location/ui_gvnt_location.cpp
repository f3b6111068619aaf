#include "events/location/ui_gvnt_location.h"

#include <algorithm>
#include <memory>

#include "common/g.h"
#include "core/text/format.h"
#include "engine/base/curve.h"
#include "engine/base/easing.h"
#include "engine/base/random.h"
#include "engine/canvas/canvas.h"
#include "engine/scene/scene.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "events/location/ui_gvnt_location_hud.h"
#include "events/ui/gvnt_helper.h"
#include "progression/inventory/inventory.h"
#include "records/world/cutscenes.h"
#include "save/configs.h"
#include "tutorials/tutorial.h"
#include "ui/sound/sound.h"
#include "ui/ui_extensions.h"
#include "ui/windows/input_lock.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

constexpr int LOCATION_ORDER = 998;  // the HUD is above it
constexpr const char* DEFAULT_DECOR_SOUND = "sound/cutscene/plant_leaves_sfx";

}  // namespace

void UIGvntLocation::TryShowNewDecor(const Items& rewards) {
  if (auto* const window = UI::Find<UIGvntLocation>()) window->ShowNewDecor(rewards);
}

Place UIGvntLocation::GetRootSceneObject() {
  return Part(base_gvnt->ui_paths.location_root);
}

void UIGvntLocation::SafeStart() {
  gvnt_ln = &dynamic_cast<IGvntWithLocation&>(*base_gvnt);
  auto& canvas = EnsureComponent<Canvas>();
  canvas.sorting_layer = "Default";
  canvas.order = LOCATION_ORDER;
  InitDecors();
  if (mode == Mode::Completed)
    ShowCompletedState();
  else
    StartRoutine(CheckState(this));
}

// Several pieces may share an object, on which the later ones go before the earlier.
void UIGvntLocation::InitDecors() {
  const GvntHub& hub = base_gvnt->hub;
  std::vector<const ProtoGvntLocationDecor*> earlier;
  for (const ProtoGvntLocationDecor* const decor : DecorOf(GvntExtensions::GetGvntLocationDecors(
           dynamic_cast<const IGvntDecorateMansion&>(*base_gvnt), *hub.configs))) {
    const bool is_owned = hub.inventory->Has(decor->id, 1);
    for (const ConfGvntLocationDecorGameObject& object : decor->list) {
      const Place found = GetRootSceneObject().Find(object.path);
      auto* const animator = found ? found->Get<Animator>() : nullptr;
      if (!animator) continue;
      for (const ProtoGvntLocationDecor* const before : earlier)
        for (const ConfGvntLocationDecorGameObject& other : before->list)
          if (other.path == object.path) animator->ResetTrigger(is_owned ? other.idle : "cancel");
      animator->SetTrigger(is_owned ? object.idle : "cancel");
    }
    earlier.push_back(decor);
  }
}

std::vector<const ProtoGvntLocationDecor*> UIGvntLocation::DecorOf(const Items& rewards) const {
  std::vector<const ProtoGvntLocationDecor*> decors;
  for (const ItemAmount& item : rewards)
    if (const auto* const decor = base_gvnt->hub.configs->Find<ProtoGvntLocationDecor>(item.proto_id))
      decors.push_back(decor);
  return decors;
}

// The visit ends with its cutscene. Where there is none, the HUD leads home.
void UIGvntLocation::ShowCompletedState() {
  const auto* const cutscene = base_gvnt->hub.configs->Find<CutsceneProtoScene>(gvnt_ln->GetWindowCutsceneReturn());
  if (!cutscene) return UIGvntLocationHud::Show(*base_gvnt, false);
  const auto leave = [window = Location(this)] {
    if (!window) return;
    window->CloseSelf();
    window->gvnt_ln->ReturnToIdle();
  };
  G::self->idle_mode->PlayWindowCutscene(Owner(), *cutscene, leave);
}

void UIGvntLocation::ShowUICongratulations() {
  const auto leave = [window = Location(this)] {
    if (window) window->OnCloseUICongratulations();
  };
  base_gvnt->ui_actions.LocationCongratulations(leave);
}

void UIGvntLocation::OnCloseUICongratulations() {
  CheckTutorial();
  UI::Close<UIGvntLocationHud>();
  CloseSelf();
  gvnt_ln->ReturnToIdle();
}

void UIGvntLocation::CheckTutorial() const {
  const std::uint32_t id = gvnt_ln->GetFindLocCardTutorialId();
  if (id != 0) base_gvnt->hub.tutorial->RunTutorial(id, {.force_run = true});
}

Task<void> UIGvntLocation::CheckState(Location window) {
  co_await CheckWindowCutscene(window);
  if (window->base_gvnt->progress().IsProgressCompleted()) window->ShowUICongratulations();
}

// CheckWindowCutscene plays, once, what the event tells when so much of the place is done.
Task<void> UIGvntLocation::CheckWindowCutscene(Location window) {
  GvntBase* const gvnt = window->base_gvnt;
  std::int32_t order = -1;
  const auto* const cutscene = gvnt->hub.configs->Find<CutsceneProtoScene>(
      window->gvnt_ln->GetWindowCutsceneDuring(gvnt->progress().GetCurrentProgress(), order));
  if (!cutscene || gvnt->progress().HasSeenDuring(order)) co_return;
  {
    const InputLock lock;
    co_await Seconds(1);
  }
  if (UI::HasWindowsWithTint()) {
    const auto is_clear = [] { return !UI::HasWindowsWithTint(); };
    co_await Until(is_clear);
    const InputLock lock;
    co_await Seconds(2.5f);
  }
  UI::Close<UIGvntLocationHud>();
  const auto is_over = std::make_shared<bool>(false);
  const auto on_complete = [gvnt, order, is_over] {
    gvnt->progress().SetSeenDuring(order, true);
    UIGvntHelper::AnalyticsLogAction(*gvnt, Format("during_cutscene_played_{0:00}", {order + 1}));
    if (!gvnt->progress().IsProgressCompleted()) UIGvntLocationHud::Show(*gvnt, false);
    *is_over = true;
  };
  G::self->idle_mode->PlayWindowCutscene(window->Owner(), *cutscene, on_complete);
  const auto has_played = [is_over] { return *is_over; };
  co_await Until(has_played);
}

Task<void> UIGvntLocation::AnimNewDecor(Location window, Items rewards) {
  GvntBase* const gvnt = window->base_gvnt;
  GvntProgress* const progress = &gvnt->progress();
  Items decors, others;
  GvntExtensions::SeparateLocationDecor(rewards, *gvnt->hub.configs, decors, others);
  const bool has_hud = UI::Find<UIGvntLocationHud>() != nullptr;
  {
    const InputLock lock;
    if (has_hud) UI::Find<UIGvntLocationHud>()->HideTask();
    if (progress->GetCurrentProgress() > 1) co_await Seconds(0.5f);
    co_await ShowDecorObjects(window, decors);
    if (has_hud) co_await ShowProjectile(window, decors);
  }
  if (has_hud) co_await ShowProgressOnHud(window, others);
  co_await CheckWindowCutscene(window);
  if (progress->IsProgressCompleted()) {
    window->ShowUICongratulations();
    co_return;
  }
  const auto has_opened = [] { return UI::Find<UIGvntLocationHud>() != nullptr; };
  co_await Until(has_opened);
  const InputLock lock;
  co_await Seconds(0.5f);
  if (auto* const hud = UI::Find<UIGvntLocationHud>()) hud->ShowTask();
}

Task<void> UIGvntLocation::ShowDecorObjects(Location window, Items decors) {
  float longest = 0;
  for (const ProtoGvntLocationDecor* const decor : window->DecorOf(decors)) {
    for (const ConfGvntLocationDecorGameObject& object : decor->list) {
      Sound::PlayOnceAt(object.sound.empty() ? DEFAULT_DECOR_SOUND : object.sound);
      longest = std::max(longest, object.delay_before_idle + object.delay_before_action);
      window->StartRoutine(ShowDecorAnimation(window, object.path, object.delay_before_action, object.action));
      window->StartRoutine(ShowDecorAnimation(window, object.path, object.delay_before_idle, object.idle));
    }
    co_await Seconds(longest);
  }
}

Task<void> UIGvntLocation::ShowDecorAnimation(Location window, std::string path, float delay, std::string trigger) {
  if (delay > 0) co_await Seconds(delay);
  const Place object = window->GetRootSceneObject().Find(path);
  if (!object) co_return;
  object.Show();
  if (auto* const animator = object->Get<Animator>()) animator->SetTrigger(trigger);
}

// The bar moves on; what else was won is shown before the next gift appears.
Task<void> UIGvntLocation::ShowProgressOnHud(Location window, Items others) {
  const auto with_progress = [](auto use) {
    if (auto* const hud = UI::Find<UIGvntLocationHud>(); hud && hud->gvnt_progress) use(*hud->gvnt_progress);
  };
  with_progress([](UIGvntProgress& panel) { panel.UpdateProgress(); });
  {
    const InputLock lock;
    co_await Seconds(0.5f);
  }
  if (others.empty()) co_return;
  with_progress([](UIGvntProgress& panel) { panel.UpdateBoxes(); });
  const auto is_done = std::make_shared<bool>(false);
  const GvntUIActions& actions = window->base_gvnt->ui_actions;
  if (actions.Has(actions.conf.location_simple_reward)) {
    actions.LocationSimpleReward(others, [is_done] { *is_done = true; });
    const auto has_closed = [is_done] { return *is_done; };
    co_await Until(has_closed);
  }
  with_progress([](UIGvntProgress& panel) { panel.UpdateBoxes({.show_next_reward = true}); });
  const InputLock lock;
  co_await Seconds(0.5f);
}

SceneObject* UIGvntLocation::GetProjectileSource(const Items& decors) {
  for (const ProtoGvntLocationDecor* const decor : DecorOf(decors))
    for (const ConfGvntLocationDecorGameObject& object : decor->list)
      if (const Place found = GetRootSceneObject().Find(object.path)) return found;
  return nullptr;
}

// A spark flies from the new piece to the count, in a curve to one side or the other.
Task<void> UIGvntLocation::ShowProjectile(Location window, Items decors) {
  const SceneObject* const source = window->GetProjectileSource(decors);
  auto* const hud = UI::Find<UIGvntLocationHud>();
  if (!source || !hud || !hud->gvnt_progress) co_return;
  const Vec3 from = source->transform.Position(), to = hud->gvnt_progress->GetPosition(), way = to - from;
  const float distance = way.Length(), step = distance / 4;
  const Vec3 along = distance > 0.00001f ? way * (step / distance) : Vec3();
  const float bend = Random::Shared().Range(0, 100) >= 50 ? -step / 2 : step / 2;
  const auto point = [=](float t) {
    return CubicBezier(from, from + along + Vec3{bend, bend, 0}, from + along * 3 + Vec3{bend, bend, 0}, to, t);
  };
  float length = 0;
  for (int i = 0; i < 10; ++i) length += (point(float(i + 1) / 10) - point(float(i) / 10)).Length();
  const float duration = 0.5f * length, finish_time = 0.35f * length;

  const Ref<SceneObject> fly = hud->fly_vfx, burst = hud->start_finish_vfx;
  const auto burst_at = [burst](Vec3 place) {
    burst->SetActive(false);
    burst->transform.SetPosition(place);
    burst->SetActive(true);
  };
  fly->transform.SetPosition(from);
  fly->SetActive(true);
  bool has_left = false, has_arrived = false;
  for (float elapsed = 0; elapsed <= duration; elapsed += Scenes::Get().clock.delta) {
    if (!fly || !burst) co_return;
    fly->transform.SetPosition(point(Ease(Easing::CubicEaseInOut, elapsed / duration)));
    if (elapsed > 0.45f && !std::exchange(has_left, true)) burst_at(from);
    if (elapsed > finish_time && !std::exchange(has_arrived, true)) burst_at(to);
    co_await NextFrame();
  }
  if (fly) fly->transform.SetPosition(to);
  co_await Seconds(0.8f);
  for (const Ref<SceneObject>& effect : {burst, fly})
    if (effect) effect->SetActive(false);
}

}  // namespace game
