// Characters in windows. An avatar stands on a pivot below a TextureRender (the layout widgets/avatar), in place of the
// one that stood there. It wears a copy of the player's equipment, so dressing it changes nothing else.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "ui/widgets/ui_avatar_spec.h"
#include "world/characters/character.h"

namespace game::UIExtensions {

using ClipNames = std::vector<std::string>;

// Posed: it plays the clip, then the idle one over and over.
Character& SetAvatar(SceneObject& pivot, const UIAvatarSpec& spec);
Character& SetAvatar(SceneObject& pivot, const std::string& character_strid, const std::string& clip_name,
                     const std::string& clip_name_idle, std::uint32_t force_dress_id, std::uint32_t force_skin_id);

// CreateAvatar puts these clips on the character's clip player, for the caller to play.
Character& CreateAvatar(SceneObject& pivot, const std::string& character_strid, std::uint32_t force_dress_id,
                        std::uint32_t force_skin_id, Configs& configs, Character::PrefabKind kind,
                        const ClipNames& clip_names);
Character& CreateAvatar(SceneObject& pivot, const std::string& character_strid, Character::PrefabKind kind,
                        const ClipNames& clip_names);
Character& CreateAvatar(SceneObject& pivot, const std::string& character_strid, const ClipNames& clip_names);
Character& CreateAvatar(SceneObject& pivot, Character& character, const ClipNames& clip_names);

const std::string& TryGetEmotionalPrefab(const ProtoCharacter& character, Character::PrefabKind kind);
void PreloadClips(SceneObject& avatar, const ClipNames& clip_names);  // the last one loops; empty names are left out
void SetAvatarRendererSortingOrder(SceneObject& avatar);

}  // namespace game::UIExtensions
