// The pots of paint trays and the birds of nests: layouts of their own that come and go in their piece's
// containers.
#include "assets/assets.h"
#include "engine/drawing/sprite_renderer.h"
#include "match3/nodes/window/window_natives.h"
#include "match3/sim/setup/conf_repo.h"
#include "match3/sim/specifics/specifics.h"
#include "match3/view/ui_chip.h"
#include "match3/view/ui_m3.h"
#include "ui/place.h"

namespace game {

namespace {

// Pots and birds are counted from 1, as their containers are named: container_1 to container_5 and
// bird_container_1 to bird_container_4.
constexpr std::int32_t POTS = 5, BIRDS = 4;
constexpr float CLICK_DELAY = 0.05f;  // from pot to pot

SceneObject& PotContainer(UIChip& tray, std::int32_t slot) {
  return Place(tray.Owner())["container_" + std::to_string(slot)];
}
SceneObject& BirdContainer(UIChip& nest, std::int32_t bird) {
  return Place(nest.Owner())["bird_container_" + std::to_string(bird)];
}
SceneObject* FirstChild(const SceneObject& object) {
  return object.ChildCount() > 0 ? &object.Child(0) : nullptr;
}
SceneObject* LastChild(const SceneObject& object) {
  return object.ChildCount() > 0 ? &object.Child(object.ChildCount() - 1) : nullptr;
}

// Remove takes the look out of its container at once: until the frame ends, what is destroyed would still be its child.
void Remove(SceneObject& look) {
  look.SetParent(nullptr);
  look.Destroy();
}

// The colours start at index 3 of the record: slot 1 reads index 3, and slot 5 reads index 7. A
// colour of 0 means that the slot is empty, and the result is null.
const M3ConfChip* FindLook(const UIM3& ui, const M3ConfLevelSpecifics& record, std::int32_t slot) {
  const std::int32_t colour = M3SpecificAdapter::Get(record, std::size_t(slot) + 2);
  return colour != 0 ? ui.configs->FindConfig<M3ConfChip>(std::uint32_t(colour)) : nullptr;
}

// A copy of its own: the pool's instances would take what is animated here to the next level.
SceneObject& MakeLook(const M3ConfChip& look, SceneObject& container) {
  // The pooled instance serves just as a template and goes back as soon as it is cloned.
  SceneObject* pooled = Assets::Request(look.prefab);
  SceneObject& made = CloneTpl(*pooled);
  Assets::Release(pooled);
  made.SetParent(&container, Keep::Local);
  made.transform.SetLocalPosition({});
  // The suffix is cut off because UpdatePot and UpdateBird compare this name with the end of the
  // prefab's path. "red_pot(Clone)" becomes "red_pot"; a name without the suffix stays whole.
  made.SetName(made.Name().substr(0, made.Name().find("(Clone)")));
  return made;
}

// A click during the click animation cancels it instead of starting it again.
void Click(Animator& animator) {
  animator.SetTrigger(animator.CurrentTag() == "click" ? "cancel" : "click");
}

// Paint trays

void MakePot(const M3ConfChip& look, SceneObject& container, std::int32_t order) {
  // The flower is drawn one above its pot: with a container order of 10 the pot gets 10 and the
  // flower 11.
  const Place pot = MakeLook(look, container);
  pot.Show();
  pot["pot"].As<SpriteRenderer>().order = order;
  pot["flower"].As<SpriteRenderer>().order = order + 1;
}

// A pot that is already breaking is left alone, so updating the tray again doesn't start the
// animation twice. The object is destroyed once the animator reaches its destroy state, and either
// may vanish during the wait.
Task<void> DestroyPot(Ref<SceneObject> pot, Ref<Animator> animator) {
  if (animator->IsIn("damage") || animator->IsIn("destroy")) co_return;
  animator->SetTrigger("damage");
  co_await Until([&] { return !animator || animator->IsIn("destroy"); });
  if (pot) pot->Destroy();
}

// The container's own sprite is never shown, but its order is used for the pot. No look breaks the
// pot that is there, the same look keeps it, and another look replaces it at once without an
// animation.
void UpdatePot(UIChip& tray, SceneObject& container, const M3ConfChip* look) {
  auto& frame = AsComponent<SpriteRenderer>(container);
  frame.SetEnabled(false);
  container.SetActive(true);
  SceneObject* pot = FirstChild(container);
  if (!look) {
    if (pot) tray.StartRoutine(DestroyPot(Ref(pot), Ref(&AsComponent<Animator>(*pot))));
    return;
  }
  // A pot named "red_pot" matches a prefab path such as "chips/red_pot", so an unchanged pot keeps
  // its object and its animation.
  if (pot && look->prefab.ends_with(pot->Name())) return;
  if (pot) Remove(*pot);
  MakePot(*look, container, frame.order);
}

void Script_M3PaintTrayUpdateUI(UIM3& ui, UIChip& chip) {
  const M3ConfLevelSpecifics* record = M3Specifics::paint_tray.FindSpecifics(chip.m3_chip);
  if (!record) return;
  for (std::int32_t slot = 1; slot <= POTS; ++slot)
    UpdatePot(chip, PotContainer(chip, slot), FindLook(ui, *record, slot));
  ui.UpdateObjectVisibleChipsUnderBarriers(chip.Owner(), chip.m3_chip->rect(), true);
}

// With no delay the click comes at once. Otherwise the pot may be destroyed while this waits, so
// the animator is checked afterwards.
Task<void> ClickLater(Ref<Animator> animator, float delay) {
  if (delay > 0) co_await Seconds(delay);
  if (animator) Click(*animator);
}

void Script_M3PaintTrayClickUI(UIM3&, UIChip& chip) {
  if (!chip.m3_chip) return;
  float delay = 0;
  for (std::int32_t slot = 1; slot <= POTS; ++slot) {
    SceneObject* pot = FirstChild(PotContainer(chip, slot));
    // Empty slots and pots whose first child is not fully opaque are skipped, and the delay does
    // not grow for them. If just pots 1 and 3 qualify, they are clicked after 0 and 0.05 seconds.
    if (!pot || !FirstChild(*pot) || AsComponent<SpriteRenderer>(*FirstChild(*pot)).color.a < 0.99f) continue;
    chip.StartRoutine(ClickLater(Ref(&AsComponent<Animator>(*pot)), delay));
    delay += CLICK_DELAY;
  }
}

// Bird nests

bool WaitsToComeOut(const SceneObject& bird, const Animator* animator) {
  // The reset state is the sign that a bird has been switched on and its animator runs, but no
  // entrance has been played yet.
  return animator && bird.IsActiveSelf() && animator->IsIn("color_bird_reset_state_anim");
}

// FindBirdAnimator gives the animator of the bird that is out: a trigger set on a hidden bird would play when it comes.
Animator* FindBirdAnimator(const SceneObject& container) {
  for (int i = 0; i < container.ChildCount(); ++i)
    if (auto* animator = container.Child(i).GetInChildren<Animator>()) return animator;
  return nullptr;
}

// Unlike a pot, a bird whose look is gone stays in its container. The bird is left hidden in any
// case: ShowBird or BringInBird switches it on later.
void UpdateBird(SceneObject& container, const M3ConfChip* look) {
  auto& frame = AsComponent<SpriteRenderer>(container);
  frame.SetEnabled(false);
  SceneObject* bird = LastChild(container);
  if (bird && look && !look->prefab.ends_with(bird->Name())) {
    Remove(*bird);
    bird = nullptr;
  }
  if (!bird && look) {
    bird = &MakeLook(*look, container);
    // The container's order is added to all renderers of a new bird, and only once, as a bird that
    // is kept already has it.
    AddRendererSortingOrderRecursive(*bird, frame.order);
  }
  if (bird) bird->SetActive(false);
}

Task<void> ShowBird(Ref<SceneObject> container, MaskUse mask) {
  container->SetActive(true);
  const Ref<SceneObject> bird(LastChild(*container));
  if (!bird) co_return;
  bird->SetActive(true);
  Ref<Animator> animator(FindBirdAnimator(*container));
  // A bird whose animator is found at once goes straight to its idle animation. Otherwise this
  // waits for the animator and its reset state, or gives up when the container or the bird is
  // gone.
  if (!animator) {
    co_await Until([&] {
      if (!container || !bird) return true;
      animator = FindBirdAnimator(*container);
      return WaitsToComeOut(*bird, animator.Get());
    });
  }
  // The wait also ends when something has vanished, so both are checked before use.
  if (!bird || !animator) co_return;
  animator->Play("color_bird_idle_anim");
  std::vector<SpriteRenderer*> sprites;
  bird->CollectInChildren(sprites);
  for (SpriteRenderer* sprite : sprites) sprite->mask = mask;
}

void Script_M3BirdsUpdateUI(UIM3& ui, UIChip& chip) {
  const M3ConfLevelSpecifics* record = M3Specifics::birds.FindSpecifics(chip.m3_chip);
  if (!record) return;
  for (std::int32_t bird = 1; bird <= BIRDS; ++bird) UpdateBird(BirdContainer(chip, bird), FindLook(ui, *record, bird));
  ui.UpdateObjectVisibleChipsUnderBarriers(chip.Owner(), chip.m3_chip->rect(), true);
  // The chip's life is the number of the bird that is shown: a life of 3 shows bird_container_3.
  // At 0 none is left, and there is no container of that number.
  if (chip.m3_chip->life == 0) return;
  SceneObject& shown = BirdContainer(chip, chip.m3_chip->life);
  // The mask setting is read from the container's own sprite and handed on, so the bird's sprites
  // are masked as the container is.
  chip.StartRoutine(ShowBird(Ref(&shown), AsComponent<SpriteRenderer>(shown).mask));
}

// BringInBird waits until the bird before it has made room.
Task<void> BringInBird(Ref<SceneObject> container, Ref<SceneObject> bird) {
  co_await Until([&] { return !container || container->IsActiveSelf(); });
  if (!container || !bird) co_return;
  bird->SetActive(true);
  // The bird is switched on first and may take some frames to reach its reset state. The spawn
  // animation is played from there.
  co_await Until([&] { return !container || !bird || WaitsToComeOut(*bird, FindBirdAnimator(*container)); });
  if (!container || !bird) co_return;
  if (Animator* animator = FindBirdAnimator(*container)) animator->Play("color_bird_spawn_anim");
}

// Birds in active containers get the damage trigger first. Then the container that matches the
// chip's present life is made ready: with a life of 2, the bird of bird_container_2 waits for its
// turn.
void Script_M3BirdsDamageUI(UIM3&, UIChip* chip) {
  if (!chip || !chip->m3_chip) return;
  for (std::int32_t bird = 1; bird <= BIRDS; ++bird) {
    const SceneObject& container = BirdContainer(*chip, bird);
    Animator* animator = container.IsActiveSelf() ? FindBirdAnimator(container) : nullptr;
    if (animator) animator->SetTrigger("damage");
  }
  if (chip->m3_chip->life == 0) return;
  SceneObject& next = BirdContainer(*chip, chip->m3_chip->life);
  if (SceneObject* bird = LastChild(next)) chip->StartRoutine(BringInBird(Ref(&next), Ref(bird)));
}

// Goes through the nest's children by name and passes over the hidden ones, so the click reaches
// the birds whose containers are active.
void Script_M3BirdsClickUI(UIM3&, UIChip& chip) {
  if (!chip.m3_chip) return;
  for (int i = 0; i < chip.Owner().ChildCount(); ++i) {
    const SceneObject& child = chip.Owner().Child(i);
    if (!child.IsActiveSelf() || child.Name().find("bird_container_") == std::string::npos) continue;
    if (Animator* animator = FindBirdAnimator(child)) Click(*animator);
  }
}

}  // namespace

const NativeList& ColouredLookNatives() {
  static const NativeList natives{
      Fn("M3PaintTrayUpdateUI", Script_M3PaintTrayUpdateUI, {"ui", "chip"}),
      Fn("M3PaintTrayClickUI", Script_M3PaintTrayClickUI, {"ui", "chip"}),
      Fn("M3BirdsUpdateUI", Script_M3BirdsUpdateUI, {"ui", "chip"}),
      Fn("M3BirdsDamageUI", Script_M3BirdsDamageUI, {"ui", "chip"}),
      Fn("M3BirdsClickUI", Script_M3BirdsClickUI, {"ui", "chip"}),
  };
  return natives;
}

}  // namespace game
