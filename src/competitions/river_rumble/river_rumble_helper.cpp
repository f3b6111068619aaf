/*
 * Gathers what several river rumble windows need: sounds, a participant made from the player's own
 * profile, the warning shown before a level is given up, and the setting up of conditional
 * rewards. The functions share no state and can be called in any order. The warning depends on the
 * contest passed in and gives null when there is nothing to lose.
 */
#include "competitions/river_rumble/river_rumble_helper.h"

#include <algorithm>

#include "account/profile/player_profile.h"
#include "account/social/facebook_network.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "competitions/river_rumble/river_rumble.h"
#include "core/text/format.h"
#include "engine/base/random.h"
#include "match3/mode/result/failed_bubble.h"
#include "progression/rewards/conditional_rewards_utils.h"
#include "records/match3/failed_bubble.h"
#include "save/game_data.h"
#include "ui/place.h"
#include "ui/sound/sound.h"
#include "ui/widgets/smooth_progress_bar.h"

namespace game {

void UIRiverRumbleHelper::PlaySoundAppearGoldPile() {
  Sound::PlayOnceAt("sound/ui/waterlily/screen_goldpile_appear");
}

void UIRiverRumbleHelper::PlaySoundAppearAvatars() {
  Sound::PlayOnceAt("sound/ui/waterlily/screen_avatars_appear");
}

void UIRiverRumbleHelper::PlaySoundFailAvatars() {
  Sound::PlayOnceAt("sound/ui/waterlily/waterlily_splash");
}

void UIRiverRumbleHelper::PlaySoundJumpCompleteAvatar() {
  // Range leaves out its upper bound, so the names run from jump1 to jump10.
  Sound::PlayOnceAt(Format("sound/ui/waterlily/avatar_jump/jump{0}", {engine::Random::Shared().Range(1, 11)}));
}

void UIRiverRumbleHelper::PlaySoundTapGoldPile() {
  Sound::PlayOnceAt("sound/ui/waterlily/screen_goldpile_tap");
}

void UIRiverRumbleHelper::PlaySoundTapWaterlily() {
  Sound::PlayOnceAt("sound/ui/waterlily/screen_waterlily_tap");
}

RiverRumbleParticipant UIRiverRumbleHelper::MakeOwnParticipant() {
  const G& g = *G::self;
  RiverRumbleParticipant player;
  player.id = g.game_data->PLAYER_ID();
  player.name = g.player_profile->name;
  player.avatar = g.player_profile->avatar;
  // Without a Facebook network soc_id keeps its default.
  if (const FacebookNetwork* network = g.facebook()) player.soc_id = network->GetId();
  return player;
}

SceneObject* UIRiverRumbleHelper::TryShowFailedBubble(const ConfUIM3FailedBubble& conf, SceneObject& root,
                                                      const RiverRumble* rumble) {
  // No warning is due without a contest, once the river is crossed, or when the time has run out.
  if (!rumble || rumble->IsProgressComplete() || rumble->GetFinishTime() < G::time_stamp()) return nullptr;
  const Place bubble = UIM3FailedBubble::CreateBubble(root, conf.bubble_s9.icon, "failed_bubble_assembly");
  const std::string icon = "river_rumble_container_01/icon/icon_01/";
  // The label counts the level being played and the bar only those won: with 3 of 7 won, the label
  // reads 4/7 and the bar stands at 3/7.
  const std::uint32_t all = rumble->target_progress, level = std::min(rumble->progress + 1, all);
  if (const Place label = bubble.Find(icon + "text_progress")) label.Write(Format("{0}/{1}", {level, all}));
  LinearSmoothProgressBar::Setup(bubble[icon + "progressbar"]).SetProgress(float(rumble->progress) / float(all), false);
  // The text belongs to an object three levels above root, so moving root within the window's tree
  // would break this line.
  Place(*root.Parent()->Parent()->Parent())["text"].Write(
      L::T("Ой! Если сдашься сейчас, проиграешь в Конкурсе Кувшинок!"));
  return bubble;
}

// Unlike the HUD button, this keeps no result between calls and passes false each time.
void UIRiverRumbleHelper::SetupConditionalReward(Place object, std::uint32_t place, EnumIconDisplayMode mode) {
  ConditionalRewardsUtils::TrySetupRewardToSlot(
      [&] { return object["advent_icon"]; },
      [place] { return G::self->conditional_rewards->TryGetRiverRumbleReward(place); }, mode, object.Find("advent_vfx"),
      false);
}

}  // namespace game
