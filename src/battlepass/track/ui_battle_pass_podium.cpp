#include "battlepass/track/ui_battle_pass_podium.h"

#include <algorithm>

#include "battlepass/battle_pass.h"
#include "battlepass/battle_pass_hub.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/motion/clip_player.h"
#include "progression/inventory/inventory.h"
#include "records/match3/boosters.h"
#include "records/world/characters.h"
#include "ui/ui_extensions.h"
#include "world/characters/avatars/avatars.h"
#include "world/characters/character.h"

namespace game {
namespace {

constexpr float CROSS_FADE = 0.25f;

// GetLastDecorIndex returns where the track's last decor stands.
std::int32_t GetLastDecorIndex(const BattlePass& pass) {
  std::int32_t last = 0;
  for (const BattlePassReward& reward : pass.GetProgress().rewards.vip_rewards)
    if (pass.GetHub().configs.Find<ProtoBattlePassCutsceneItem>(reward.shown_item().proto_id)) last = reward.index;
  return last;
}

}  // namespace

void UIBattlePassPodium::Init(const BattlePass& of, SceneObject* avatar_pivot) {
  pass = &of;
  const auto& characters = pass->GetProto()->main_ui_character;
  const auto* character =
      characters.empty() ? nullptr : pass->GetHub().configs.Find<ProtoCharacter>(characters.front().character_id);
  if (avatar_pivot) avatar_pivot->Parent()->SetActive(character != nullptr);
  if (avatar_pivot && character) ShowCharacter(*character, characters.front(), *avatar_pivot);
  Place(Owner())["counter_text"].Write(GetText());
  UpdatePodium();
}

std::string UIBattlePassPodium::GetText() const {
  const ProtoBattlePass& season = *pass->GetProto();
  if (!season.main_ui_character.empty() && !season.main_ui_character.front().podium_text.empty())
    return season.main_ui_character.front().podium_text;
  if (const std::string text = season.podium.podium_text(); !text.empty()) return text;
  return Format("{0:N0}", {GetLastDecorIndex(*pass)});
}

void UIBattlePassPodium::UpdatePodium() {
  const Place label = Place(Owner()).Find("level_text");
  if (!label) return;
  const auto* booster = pass->GetHub().configs.Find<M3ConfAccumulativeBooster>(pass->GetProto()->podium.main_reward);
  label.Show(booster != nullptr);
  if (!booster) return;
  const auto has = [this](std::uint32_t item) { return pass->GetHub().progress->inventory.Has(item, 1); };
  label.Write(L::T("Уровень {0}", {1 + std::ranges::count_if(booster->upgrades, has)}));
}

void UIBattlePassPodium::ShowCharacter(const ProtoCharacter& character, const ProtoBattlePassMainUICharacter& shown,
                                       SceneObject& pivot) {
  Character& avatar =
      UIExtensions::CreateAvatar(pivot, character.strid, shown.dress_id, shown.skin_id, pass->GetHub().configs,
                                 Character::PrefabKind::Emotion, shown.animations);
  if (!shown.hands.empty()) avatar.EquipToHands(shown.hands);
  if (!shown.animations.empty()) StartRoutine(PlayClips(&avatar, shown.animations));
}

// PlayClips plays one clip after the other, over and over.
engine::Task<void> UIBattlePassPodium::PlayClips(engine::Ref<Character> avatar, std::vector<std::string> clips) {
  for (std::size_t i = 0; avatar; i = (i + 1) % clips.size()) {
    auto& player = AsComponent<engine::ClipPlayer>(avatar->Owner());
    if (clips.size() == 1)
      player.Queue(clips[i], engine::QueueMode::Now);
    else
      player.CrossFade(clips[i], CROSS_FADE);
    const engine::ClipState* state = player.Find(clips[i]);
    co_await engine::Seconds{state ? std::max(state->clip->length, CROSS_FADE) : 1};
  }
}

}  // namespace game
