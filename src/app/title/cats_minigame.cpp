/*
 * Puts a catching game between the title screen and the start of the story. CatsMinigame::Start
 * creates a scene of its own and hides the interface, the object locations_mansion and the music,
 * noting them in a static list that ShowAgain later works through. CatsMinigameScene runs by the
 * scene clock: Update takes cats away and lets new ones come, while taps lead to Catch. When the
 * last cat has gone, it calls Finish, which brings the game back and puts the reward before the
 * title's own start callback.
 */
#include "app/title/cats_minigame.h"

#include <algorithm>

#include "analytics/lines/nstats_reporter.h"
#include "app/root.h"
#include "app/title/ui_cats_reward.h"
#include "app/title/ui_title_screen.h"
#include "common/platform.h"
#include "common/settings.h"
#include "engine/base/random.h"
#include "engine/canvas/canvas.h"
#include "engine/content/layout.h"
#include "engine/device/preferences.h"
#include "engine/drawing/camera.h"
#include "engine/scene/scene.h"
#include "match3/flow/level_sequence_manager.h"
#include "progression/inventory/limits.h"
#include "records/settings/services.h"
#include "save/configs.h"
#include "save/settings_of.h"
#include "services/publisher/geo_info_request.h"
#include "ui/place.h"
#include "ui/ui.h"

namespace game {
namespace {

constexpr const char* SCENE = "cats_minigame";

}  // namespace

bool CatsMinigame::IsEnabled() {
  if (!Settings::MINIGAMES_ENABLED) return false;
  const Root& root = Root::Get();
  conf = &SettingsOf<ConfCatsMinigame>(*root.conf, "@mislead/cats");
  // Level 1 passes here and level 2 no longer does.
  if (!conf->enabled || root.m3_levels->GetCurrentLevelNumber() >= 2 || !Platform::UsesGoogleBilling()) return false;
  if (std::ranges::find(conf->countries, root.geo_request->country_code) == conf->countries.end()) return false;
  return !root.limits->IsMax(EnumLimit::cats_minigame_finished);
}

void CatsMinigame::Start() {
  Preferences::Get().Delete("level");
  Preferences::Get().Delete("coins");
  Scenes& scenes = Scenes::Get();
  scenes.SetActive(scenes.Create(SCENE));
  MakeLayout("minigames/cats");

  // Only the camera component is switched off, past Hide and its list, so ShowAgain has to switch
  // it on by itself.
  if (SceneObject* const entrance = scenes.Find("camera_entrance"))
    if (auto* camera = entrance->Get<Camera>()) camera->SetEnabled(false);
  Hide(UI::root);
  locations_mansion = scenes.Find("locations_mansion");
  Hide(locations_mansion);
  Hide(scenes.Find("Sound/bgr_music"));
  Root::Get().nstats->CustomEvent("/minigame/cat/start");
}

// ShowAgain activates whatever is listed here, so pass only objects that should be visible
// afterwards. An empty reference is skipped.
void CatsMinigame::Hide(const Ref<SceneObject>& object) {
  if (!object) return;
  object->SetActive(false);
  hidden.push_back(object);
}

void CatsMinigame::ShowAgain() {
  Scenes& scenes = Scenes::Get();
  if (Scene* const scene = scenes.FindScene(SCENE)) scenes.Unload(*scene);
  // The list is emptied as it is read, so a second call finds nothing to activate.
  for (const auto& object : std::exchange(hidden, {}))
    if (object) object->SetActive(true);
  if (SceneObject* const entrance = scenes.Find("camera_entrance"))
    if (auto* camera = entrance->Get<Camera>()) camera->SetEnabled(true);
}

void CatsMinigame::Finish(std::uint32_t coins) {
  ShowAgain();
  auto* const title = UI::Find<UITitleScreen>();
  if (!title) return UICatsReward::Show(coins, nullptr);
  // The old callback moves into the new one before being replaced, so the reward receives the real
  // start. This has to happen before the title closes.
  title->OnStartGame = [coins, start_game = std::move(title->OnStartGame)] { UICatsReward::Show(coins, start_game); };
  title->CloseSelf();
}

void CatsMinigameScene::Start() {
  Place(Owner())["board"].As<Canvas>().SetCamera(&Place(Owner())["eye"].As<Camera>());
  const Place windows = Place(Owner())["board/places"];
  places.resize(std::size_t(windows->ChildCount()));
  for (std::size_t i = 0; i < places.size(); ++i) {
    const Place cat = Place(windows->Child(int(i)))["cat"];
    places[i].cat = cat;
    cat.Hide();
    cat.OnPress([this, i] { Catch(places[i]); });
  }
  // Until here next_at is a delay, from now on a point in time: with the clock at 20, the first
  // cat is due at 21.
  next_at += Scenes::Get().clock.time;
}

void CatsMinigameScene::Update() {
  const float now = Scenes::Get().clock.time;
  bool is_any_there = false;
  for (Hideout& place : places) {
    if (!place.cat->IsActiveSelf()) continue;
    if (now >= place.leaves_at)
      place.cat->SetActive(false);
    else
      is_any_there = true;
  }
  if (appeared < CATS && now >= next_at) return LetOneAppear(now);
  if (appeared == CATS && !is_any_there) {
    // Without this, the next Update would call Finish again.
    SetEnabled(false);
    // No cat caught pays 10 coins, as one does; three pay 30.
    CatsMinigame::Finish(std::max(caught, 1u) * COINS_FOR_A_CAT);  // nobody goes with empty hands
  }
}

void CatsMinigameScene::LetOneAppear(float now) {
  // The next turn is set even if the chosen window is taken. Such a turn passes without counting,
  // so the game lasts 0.9 s longer but still shows 15 cats.
  next_at = now + SECONDS_BETWEEN;
  Hideout& place = places[std::size_t(Random::Shared().Range(0, int(places.size())))];
  if (place.cat->IsActiveSelf()) return;
  place.cat->SetActive(true);
  place.leaves_at = now + SECONDS_IN_SIGHT;
  ++appeared;
}

void CatsMinigameScene::Catch(Hideout& place) {
  place.cat->SetActive(false);
  ++caught;
  Place(Owner())["board/caught"].Write(std::to_string(caught));
}

}  // namespace game
