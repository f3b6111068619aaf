#include "minievents/advent/advent_podium.h"

#include <algorithm>

#include "common/g.h"
#include "common/object_tree.h"
#include "engine/motion/animator.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "ui/place.h"
#include "ui/ui.h"
#include "ui/widgets/smooth_progress_bar.h"
#include "ui/widgets/smooth_progress_text.h"
#include "ui/windows/input_lock.h"
#include "world/characters/avatars/animated_dressed_character.h"

namespace game {
namespace {

constexpr float TWEEN_TIME = 0.5f;

}  // namespace

AdventPodium::AdventPodium(Component& window, SceneObject& object, ClothesDummyProgress& dummy_progress)
    : window(window), podium(&object), dummy_progress(dummy_progress) {
  const Place dummy = Face("dummy")["clothes_items"];
  SetActiveAllChildren(dummy, false);
  for (int i = 0; i < dummy_progress.GetMaxProgress(); ++i) {
    const std::uint32_t id = dummy_progress.conf.craft_elements[std::size_t(i)].id;
    SceneObject& part = dummy->Child(std::min(i, dummy->ChildCount() - 1));  // the last takes all that have no place
    if (dummy_progress.IsItemApplied(id)) {
      part.SetActive(true);
      AsComponent<Animator>(part).Play("opened");
    }
    parts.push_back(std::make_unique<ClothesItemFlightTarget>(*this, part, id));
  }
  UpdateDummy(false);
  UpdateProgress(Face("character")["text_progress"], false);
  const auto& dress = G::self->conf->Get<ProtoDress>(dummy_progress.conf.dress);
  character = std::make_unique<AnimatedDressedCharacter>(Face("character")["texture_render/pivot"], window, dress,
                                                         *G::self->conf, *G::self->equipment_manager);
  character->SetupCharacterAvatar(character->GetDefaultSkinId(dress.character));
}

AdventPodium::~AdventPodium() = default;

void AdventPodium::Dispose() {
  character->Dispose();
}

Place AdventPodium::Face(const char* name) const {
  return podium[name];
}

void AdventPodium::UpdateProgress(SceneObject& text, bool tween) {
  SmoothProgressText::Setup(text).SetProgress(float(dummy_progress.GetCurrentProgress()),
                                              float(dummy_progress.GetMaxProgress()), tween, TWEEN_TIME);
}

void AdventPodium::UpdateDummy(bool tween) {
  UpdateProgress(Face("dummy")["text_progress"], tween);
  const float share = float(dummy_progress.GetCurrentProgress()) / float(dummy_progress.GetMaxProgress());
  LinearSmoothProgressBar::Setup(Face("dummy")["progressbar"]).SetProgress(share, tween, TWEEN_TIME);
}

IRewardsFlightTarget* AdventPodium::GetClothesItemFlightTarget(const ItemAmount& item) {
  const std::uint32_t id = dummy_progress.GetItemId(item);
  for (std::size_t i = 0; i < parts.size(); ++i)
    if (dummy_progress.conf.craft_elements[i].id == id) return parts[i].get();
  return nullptr;
}

Task<void> AdventPodium::TurnTo(const char* open, const char* opened) {
  auto& animator = podium.As<Animator>();
  animator.SetTrigger(open);
  while (!animator.IsIn(opened)) co_await NextFrame{};
}

Task<void> AdventPodium::AnimateDummyAppearance() {
  const InputLock lock;
  co_await TurnTo("open_dummie", "opened_dummie");
}

Task<void> AdventPodium::AnimateCharacterAppearance() {
  while (is_in_animation) co_await NextFrame{};
  UpdateProgress(Face("character")["text_progress"], true);
  co_await TurnTo("open_character", "opened_character");
}

void AdventPodium::ClothesItemFlightTarget::OnRewardFlightStart(const ItemAmount&) {
  podium.dummy_progress.SetItemApplied(id, true);
  podium.is_in_animation = true;
}

void AdventPodium::ClothesItemFlightTarget::OnRewardFlightComplete(const ItemAmount&, SceneObject*,
                                                                   std::function<void()> on_done) {
  podium.UpdateDummy(true);
  podium.window.StartRoutine(UnlockItem(std::move(on_done)));
}

Task<void> AdventPodium::ClothesItemFlightTarget::UnlockItem(std::function<void()> on_done) {
  part->SetActive(true);
  auto& animator = AsComponent<Animator>(*part);
  animator.SetTrigger("open");
  while (!animator.IsIn("opened")) co_await NextFrame{};
  podium.is_in_animation = false;
  if (on_done) on_done();
}

}  // namespace game
