/*
 * The makers for single characters go through PosedAvatar, which turns short clip names into
 * paths, while a preset brings its clip names whole. Both ways end in FillCharacterPrefab, so that
 * the spec can name what to preload. Where the character, the preset or the offer's avatar is
 * lacking, the answer is Rire with the clip "flirty". The makers read G::self->conf, which must
 * therefore be loaded before they are called.
 */
#include "ui/widgets/ui_avatar_spec.h"

#include <utility>

#include "common/g.h"
#include "records/offers/base.h"
#include "records/world/characters.h"
#include "save/configs.h"

namespace game {
namespace {

// PosedAvatar lets the heroine stand in for a character that a release has removed.
UIAvatarSpec PosedAvatar(std::string character_strid, const std::string& clip_prefix, const std::string& clip,
                         const std::string& idle_clip) {
  // Rire herself comes through here, so the configuration must hold her character: without it this
  // function and Rire would call each other without end.
  if (!G::self->conf->Find<ProtoCharacter>(std::string_view(character_strid))) return UIAvatarSpec::Rire("flirty");
  // For James the clip "wave" becomes "james_avatars/james_avatar@wave". An empty idle clip stays
  // empty instead of turning into a bare prefix, because AddAssetsToPreload skips only empty
  // names.
  UIAvatarSpec spec{.character_strid = std::move(character_strid),
                    .clip_name = clip_prefix + clip,
                    .clip_name_idle = idle_clip.empty() ? "" : clip_prefix + idle_clip};
  spec.FillCharacterPrefab();
  return spec;
}

// An id of 0 means none, so an entry that the configuration does not have is dropped here rather
// than passed on.
std::uint32_t IfKnown(std::uint32_t id) {
  return G::self->conf->Find<ConfBase>(id) ? id : 0;
}

void PutIntoHand(UIAvatarSpec& spec, std::string hand_id, std::uint32_t hand_item_id, std::string hand_item_clip) {
  spec.hand_id = std::move(hand_id);
  spec.hand_item_id = hand_item_id;
  spec.hand_item_clip = std::move(hand_item_clip);
}

}  // namespace

UIAvatarSpec UIAvatarSpec::Rire(const std::string& clip, const std::string& idle_clip, std::string hand_id,
                                std::uint32_t hand_item_id, std::string hand_item_clip) {
  UIAvatarSpec spec = PosedAvatar("@characters/rire", "rire_avatars/rire_avatar@", clip, idle_clip);
  spec.override_skin_id = G::self->conf->ValidID(RIRE_DEFAULT_SKIN);
  PutIntoHand(spec, std::move(hand_id), hand_item_id, std::move(hand_item_clip));
  return spec;
}

UIAvatarSpec UIAvatarSpec::Veraz(const std::string& clip, const std::string& idle_clip) {
  UIAvatarSpec spec = PosedAvatar("@characters/veraz", "veraz_mid_avatars/veraz_avatar@", clip, idle_clip);
  spec.local_pos = {0.11f, 0, 0};
  return spec;
}

UIAvatarSpec UIAvatarSpec::Cat(const std::string& clip) {
  return PosedAvatar("@characters/cat", "cat/", clip, {});
}

UIAvatarSpec UIAvatarSpec::James(const std::string& clip, const std::string& idle_clip) {
  return PosedAvatar("@characters/james", "james_avatars/james_avatar@", clip, idle_clip);
}

UIAvatarSpec UIAvatarSpec::Jos(const std::string& clip, const std::string& idle_clip) {
  return PosedAvatar("@characters/joe", "joe/joe@", clip, idle_clip);
}

UIAvatarSpec UIAvatarSpec::Hill(const std::string& clip, const std::string& idle_clip, std::string hand_id,
                                std::uint32_t hand_item_id, std::string hand_item_clip, std::uint32_t dress_id) {
  UIAvatarSpec spec = PosedAvatar("@characters/hill", "hill/hill@", clip, idle_clip);
  spec.override_dress_id = dress_id;
  PutIntoHand(spec, std::move(hand_id), hand_item_id, std::move(hand_item_clip));
  return spec;
}

UIAvatarSpec UIAvatarSpec::Dedudov(const std::string& clip, const std::string& idle_clip) {
  return PosedAvatar("@characters/dedudov", "dedudov_avatars/dedudov_avatar@", clip, idle_clip);
}

UIAvatarSpec UIAvatarSpec::Slagger(const std::string& clip, const std::string& idle_clip, std::uint32_t dress_id) {
  UIAvatarSpec spec = PosedAvatar("@characters/slagger", "slagger/slagger@", clip, idle_clip);
  spec.override_dress_id = dress_id;
  return spec;
}

UIAvatarSpec UIAvatarSpec::RireWithBird(const std::string& clip) {
  const auto* const bird = G::self->conf->Find<ConfBase>("@item/hand/little_yellow_bird");
  // The clip "sad" also picks "birds/little_yellow_bird_avatar@sad" for the item. Without a record
  // of the bird there is no id to put into her hand, and she appears without it.
  return bird ? Rire(clip, {}, "Left", bird->id, "birds/little_yellow_bird_avatar@" + clip) : Rire(clip);
}

// FromPreset leaves out what this version lacks of the preset.
UIAvatarSpec UIAvatarSpec::FromPreset(const ProtoCharacterAvatarPreset& preset) {
  const auto* character = G::self->conf->Find<ProtoCharacter>(preset.character_id);
  if (!character) return Rire("flirty");
  // The poses are taken as they stand, with no prefix. An unknown hand item becomes 0 while
  // hand_id is kept, and HasHandItem then answers false because it needs both.
  UIAvatarSpec spec{.character_strid = character->strid,
                    .clip_name = preset.pose,
                    .clip_name_idle = preset.pose_idle,
                    .override_skin_id = IfKnown(preset.skin_id),
                    .override_dress_id = IfKnown(preset.dress_id),
                    .hand_item_id = IfKnown(preset.hand_item_id),
                    .hand_id = preset.hand_id,
                    .reaction_clip_name = preset.reaction};
  spec.FillCharacterPrefab();
  return spec;
}

UIAvatarSpec UIAvatarSpec::FromPreset(std::uint32_t preset_id) {
  const auto* preset = G::self->conf->Find<ProtoCharacterAvatarPreset>(preset_id);
  return preset ? FromPreset(*preset) : Rire("flirty");
}

UIAvatarSpec UIAvatarSpec::ForMarketingOffer(const ConfSpecialOfferBase* offer) {
  // An offer whose window_avatar is 0 is treated like no offer at all.
  return offer && offer->window_avatar != 0 ? FromPreset(offer->window_avatar) : Rire("flirty");
}

void UIAvatarSpec::FillCharacterPrefab() {
  // character_strid must name a character that exists; the makers here make sure of it with Find.
  // Whoever changes character_strid later must call this again, since character_prefab does not
  // follow by itself.
  const auto& character = G::self->conf->Get<ProtoCharacter>(character_strid);
  character_prefab = character.emotion_prefab.empty() ? character.prefab : character.emotion_prefab;
}

void UIAvatarSpec::AddAssetsToPreload(std::vector<Assets::PreloadRequest>& requests) const {
  // The prefab is requested without a check for empty, so FillCharacterPrefab has to run before
  // this. The clips may be empty, and such ones are skipped.
  requests.push_back({character_prefab});
  for (const std::string* clip : {&clip_name, &hand_item_clip, &clip_name_idle})
    if (!clip->empty()) requests.push_back({*clip, AssetType::AnimationClip});
}

// The list has one entry even when the hand holds nothing, with 0 as its item. HasHandItem tells
// the two cases apart.
std::vector<CutsceneCustomizationHand> UIAvatarSpec::ToCutsceneHands() const {
  CutsceneCustomizationHand entry;
  entry.hand = hand_id;
  entry.item = hand_item_id;
  entry.animation = hand_item_clip;
  return {entry};
}

}  // namespace game
