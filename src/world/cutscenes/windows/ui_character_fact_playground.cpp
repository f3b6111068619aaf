/*
 * Shows a character acting out a fact in a panel. SetupCharacterAvatar hides the panel, loads the
 * prefab and the clips, starts the fade-in, creates the avatar and then hands over to
 * PlayAnimations. GetAnimations decides what is played, and its order matters to the rest: actions
 * first, the idle last.
 */
#include "world/cutscenes/windows/ui_character_fact_playground.h"

#include "assets/async_asset_preload_request.h"
#include "common/object_tree.h"
#include "engine/base/easing.h"
#include "engine/base/random.h"
#include "engine/canvas/canvas.h"
#include "engine/motion/clip_player.h"
#include "engine/scene/scene.h"
#include "world/characters/avatars/avatars.h"
#include "world/characters/avatars/texture_render.h"
#include "world/characters/character.h"

namespace game {

void UICharacterFactPlayground::OnCreated() {
  playground = &AddComponentOnce<CanvasGroup>(Owner());
  // The panel is only to be looked at, so pointer events pass through it.
  playground->interactable = playground->blocks_pointer = false;
}

// Actions and idle fall back to the character's defaults separately, so a fact may bring only one
// of them. The idle is added in any case, so the list is never empty. Its pointers lead into the
// fact's and the character's own data, which must outlive the playing.
UICharacterFactPlayground::Animations UICharacterFactPlayground::GetAnimations() const {
  const ProtoCharacterFact* fact = CharacterExtension::GetProtoFact(*character, fact_number);
  const bool has_actions = fact && !fact->action_animations.empty();
  const bool has_idle = fact && !fact->idle_animation.animation.empty();
  Animations animations;
  for (const auto& action : has_actions ? fact->action_animations : character->default_fact_action_animations)
    animations.push_back(&action);
  animations.push_back(has_idle ? &fact->idle_animation : &character->default_fact_idle_animation);
  return animations;
}

Task<void> UICharacterFactPlayground::SetupCharacterAvatar() {
  const Animations animations = GetAnimations();
  const std::string prefab = character->fact_prefab.empty() ? character->prefab : character->fact_prefab;
  std::vector<std::string> clips;
  std::vector<Assets::PreloadRequest> assets{{prefab}};
  for (const auto* entry : animations) {
    clips.push_back(entry->animation);
    assets.push_back({entry->animation, AssetType::AnimationClip});
  }

  playground->alpha = 0;
  const double began = Scenes::Get().clock.real_time;
  co_await AsyncAssetPreloadRequest(std::move(assets)).Run().ToItsEnd();
  // Runs as a routine of its own, since the animations below may go on without end.
  StartRoutine(FadeIn(Scenes::Get().clock.real_time - began));

  Character& avatar =
      UIExtensions::CreateAvatar(*pivot, character->strid, 0, 0, *configs, Character::PrefabKind::Fact, clips);
  pivot->GetInParents<TextureRender>()->Refresh();
  co_await PlayAnimations(&avatar, animations);
}

Task<void> UICharacterFactPlayground::FadeIn(double loading_seconds) {
  constexpr float FADE_SECONDS = 0.3f;
  // A load shorter than 0.1 seconds skips the loop, and the panel appears at once. After a longer
  // one it fades in over 0.3 seconds.
  for (float timer = 0; loading_seconds >= 0.1 && timer < FADE_SECONDS;) {
    timer += Scenes::Get().clock.delta;
    playground->alpha = Ease(Easing::CubicEaseInOut, Clamp01(timer / FADE_SECONDS));
    co_await NextFrame{};
  }
  playground->alpha = 1;
}

Task<void> UICharacterFactPlayground::PlayAnimations(Ref<Character> avatar, Animations animations) {
  constexpr float CROSS_FADE = 0.25f;
  const Ref<ClipPlayer> clips = &AsComponent<ClipPlayer>(avatar->Owner());
  // Answers the clip's length.
  const auto take_up = [&](const ProtoCharacterAnimationWithCustomization& entry) {
    avatar->FreeHands();
    avatar->StartRoutine(avatar->EquipToHandsWithFrameOffset(entry.hands));
    const ClipState* state = clips->Find(entry.animation);
    // A clip that isn't found counts as one second, so the loop below still waits between its
    // steps.
    return state ? state->clip->length : 1;
  };
  const ProtoCharacterAnimationWithCustomization& idle = *animations.back();
  clips->Queue(idle.animation);
  co_await Seconds{take_up(idle)};
  // With the idle alone there is nothing to alternate, and the routine ends. Otherwise the list
  // never shrinks, so this runs until the routine is stopped.
  while (animations.size() > 1) {
    const auto& action = *animations[std::size_t(Random::Shared().Range(0, int(animations.size()) - 1))];
    clips->CrossFade(action.animation, CROSS_FADE);
    // The return to the idle starts 0.25 seconds before the action ends, so that they blend: a
    // two-second action is left after 1.75 seconds.
    co_await Seconds{take_up(action) - CROSS_FADE};
    clips->CrossFade(idle.animation, CROSS_FADE);
    co_await Seconds{take_up(idle) * float(Random::Shared().Range(3, 5))};
  }
}

}  // namespace game
