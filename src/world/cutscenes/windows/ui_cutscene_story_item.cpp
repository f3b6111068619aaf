/*
 * Lays out a story item from its row, where an empty path or state leaves that piece out or as it
 * was.
 */
#include "world/cutscenes/windows/ui_cutscene_story_item.h"

#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "ui/sound/sound.h"

namespace game {

void UICutsceneStoryItem::Start() {
  UICutscenePagedNote::Start();
  const Place root = row->root.empty() ? Place(Owner()) : Part(row->root);
  if (!row->title.empty()) root[row->title].Write(title);
  if (!row->text.empty()) root[row->text].Write(text);
  if (!row->signature.empty()) root[row->signature].Write(signature);
  SetupContinueButtons(root);
  if (!row->opening.empty()) anims->AnimationOpen = NameHash(row->opening);
  if (!row->closing.empty()) anims->AnimationClose = NameHash(row->closing);
  // This runs last, so it finds the texts, buttons and animations already set.
  if (row->decorate) row->decorate(root);
}

void UICutsceneStoryItem::OnBackgroundClick() {
  // The buttons call NextAnimatorState directly, so they still step when taps don't.
  if (!row->steps_by_buttons_only) NextAnimatorState();
}

void UICutsceneStoryItem::OnNextAnimatorState() {
  if (!row->step_sound.empty()) Sound::PlayOnceAt(row->step_sound);
}

}  // namespace game
