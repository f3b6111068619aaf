#include "world/cutscenes/windows/ui_cutscene_story_item.h"

#include "ui/motion/ui_appear_animations.h"
#include "ui/sound/sound.h"
#include "ui/ui_extensions.h"

namespace game {

void UICutsceneStoryItem::Start() {
  UICutscenePagedNote::Start();
  SceneObject& root = row->root.empty() ? Owner() : GetChild(row->root);
  if (!row->title.empty()) UIExtensions::ChildText(root, row->title, title);
  if (!row->text.empty()) UIExtensions::ChildText(root, row->text, text);
  if (!row->signature.empty()) UIExtensions::ChildText(root, row->signature, signature);
  SetupContinueButtons(root);
  if (!row->opening.empty()) anims->AnimationOpen = NameHash(row->opening);
  if (!row->closing.empty()) anims->AnimationClose = NameHash(row->closing);
  if (row->decorate) row->decorate(root);
}

void UICutsceneStoryItem::OnBackgroundClick() {
  if (!row->steps_by_buttons_only) NextAnimatorState();
}

void UICutsceneStoryItem::OnNextAnimatorState() {
  if (!row->step_sound.empty()) Sound::PlayOnceAt(row->step_sound);
}

}  // namespace game
