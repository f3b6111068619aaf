#include "ui/widgets/ui_avatar_spec.h"

#include "common/g.h"
#include "engine/motion/animation.h"
#include "engine/motion/clip_player.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "ui/ui_extensions.h"

namespace game {

std::string UIAvatarSpec::CharacterPrefab() const {
  const auto* character = G::self && G::self->conf ? G::self->conf->Find<ProtoCharacter>(character_strid) : nullptr;
  if (!character) return {};
  return character->emotion_prefab.empty() ? character->prefab : character->emotion_prefab;
}

void UIAvatarSpec::AddAssetsToPreload(std::vector<Assets::PreloadRequest>& requests) const {
  if (const std::string prefab = CharacterPrefab(); !prefab.empty()) requests.push_back({prefab});
}

namespace UIExtensions {
namespace {

// A character without the clip stands still.
void AddClip(ClipPlayer& player, const std::string& path, bool loops) {
  const auto clip = path.empty() ? nullptr : AnimationClip::Load(path);
  if (clip) player.AddClip(clip, path).loops = loops;
}

}  // namespace

// stub: what it wears and holds
void SetAvatar(SceneObject& pivot, const UIAvatarSpec& spec) {
  const std::string prefab = spec.CharacterPrefab();
  if (prefab.empty()) return;
  for (int i = 0; i < pivot.ChildCount(); ++i) pivot.Child(i).Destroy();
  auto& player = Assets::Request(prefab, {.parent = &pivot, .world_position_stays = false})->GetOrAdd<ClipPlayer>();
  AddClip(player, spec.clip_name, false);
  AddClip(player, spec.clip_name_idle, true);
  player.Play(spec.clip_name);
  player.Queue(spec.clip_name_idle);
}

}  // namespace UIExtensions

}  // namespace game
