/*
 * Sets up a character's layout from its prototype and keeps its look and gaze up to date
 * afterwards. Setup prepares animation, dress and hands, then puts on the stored dress or skin,
 * and then finds the head and the idle cutscene. A dress goes through CharacterDress, whose
 * callback refreshes the skin. What is worn is read from and written to one EquipmentManager under
 * the prototype's id. Each LateUpdate turns the head by two focus objects and two weights, and
 * pointer events are passed on as taps.
 */
#include "world/characters/character.h"

#include <algorithm>

#include "assets/assets.h"
#include "common/g.h"
#include "common/object_tree.h"
#include "core/log.h"
#include "engine/base/error.h"
#include "engine/drawing/material.h"
#include "engine/motion/animator.h"
#include "engine/motion/clip_player.h"
#include "progression/inventory/item_lists.h"
#include "progression/record_names.h"
#include "save/configs.h"
#include "world/characters/animation_player.h"
#include "world/characters/character_dress.h"
#include "world/characters/character_focus.h"
#include "world/characters/character_hands.h"
#include "world/characters/character_placement.h"
#include "world/characters/material_manager.h"
#include "world/cutscenes/lasting_props.h"
#include "world/wardrobe/equipment_manager.h"

namespace game {
namespace {

constexpr float CHARACTER_DRAG_PIXELS = 100;
constexpr float HAND_FRAMES_PER_SECOND = 30;

void SkinApplyExplicitMaterial(MaterialManager& manager, const std::string& path) {
  auto material = Assets::LoadRawAsset<Material>(path);
  if (!material) throw Error("Asset " + path + " not found");
  manager.OverrideMaterial(std::move(material));
}

// The views of a character may have fewer materials than the skin was made for.
void SkinApplyMaterialFromList(MaterialManager& manager, std::int32_t index) {
  // The cast turns a negative index such as -1 into a huge one, so it clears the override just as
  // an index past the end does.
  if (std::size_t(index) >= manager.variants.size())
    manager.OverrideClear();
  else
    manager.OverrideMaterial(manager.Variant(index));
}

}  // namespace

Character& Character::Load(const ProtoCharacter& proto, Configs& configs, const std::string& prefab,
                           CharacterOptions options) {
  // The prototype's type decides here, whatever the caller has set. Setup, called directly, takes
  // the flag as it is given.
  options.is_group = IsGroup(proto);
  return Setup(*Assets::Request(prefab), proto, configs, options);
}

Character& Character::Setup(SceneObject& object, const ProtoCharacter& proto, Configs& configs,
                            const CharacterOptions& options) {
  if (!options.keeps_name) object.SetName(GetSceneName(proto) + options.suffix);
  auto& character = object.GetOrAdd<Character>();
  if (options.is_group) InitGroup(object, proto, configs, options);
  // Must be set before the stored dress is looked up: while it is null, equipment_manager turns to
  // the player's equipment.
  character.own_equipment = options.equipment;
  character.Init(proto, configs, options.is_group, options.passive);
  object.GetOrAdd<CharacterInitialTransform>().Init();

  // The default dress goes through DressEquip like a chosen one, so it is stored as well as shown.
  // On the root of a group these calls change nothing; its members have been through their own
  // Setup by now.
  if (const ProtoDress* stored = character.DressGetStored())
    character.DressEquip(*stored, false);
  else if (proto.default_dress != 0)
    character.DressEquipDefault();
  else
    character.SkinRefresh();

  character.InitHead();
  character.idle_cutscene =
      options.force_idle_cutscene.empty() ? proto.idle_cutscene : configs.ValidID(options.force_idle_cutscene);
  // Reads the passive flag, the configs and idle_cutscene, so it has to come after Init and the
  // assignment above.
  character.GetInitinitialStateFromIdleCutscene();
  return character;
}

bool Character::IsGroup(const ProtoCharacter& proto) {
  return dynamic_cast<const ProtoCharacterGroup*>(&proto) != nullptr;
}

void Character::InitGroup(SceneObject& object, const ProtoCharacter& proto, Configs& configs,
                          CharacterOptions options) {
  // Changes its own copy of the options: the children keep the names they have in the layout, and
  // with is_group off their Setup doesn't go down into children again.
  options.keeps_name = true;
  options.is_group = false;
  for (int i = 0; i < object.ChildCount(); ++i) Setup(object.Child(i), proto, configs, options);
}

void Character::Init(const ProtoCharacter& proto, Configs& configs, bool is_group, bool passive) {
  this->proto = &proto;
  this->configs = &configs;
  this->is_group = is_group;
  this->passive = passive;
  // The root of a group gets no players, dress or hands, so code that looks for these components
  // on it must expect none.
  if (!is_group) {
    InitAnimation();
    DressInit();
    InitHands();
  }
}

void Character::InitAnimation() {
  if (auto* animator = Owner().Get<Animator>()) animator->SetSource({});
  Owner().GetOrAdd<ClipPlayer>();
  auto& player = Owner().GetOrAdd<AnimationPlayer>();
  player.AddIdle(proto->idle_animation);
  player.Restart();
}

void Character::DressInit() {
  if (proto->dress.empty()) return;
  auto& dress = Owner().GetOrAdd<CharacterDress>();
  dress.Init(*this);
  // Runs at the end of each CharacterDress::Equip, the first one in Setup included, since a dress
  // that has just been added may bring material managers which haven't had the skin yet.
  dress.OnEquip = [character = Ref<Character>(this)] { character->SkinRefresh(); };
}

void Character::InitHands() {
  if (!proto->hands.empty()) Owner().GetOrAdd<CharacterHands>().Init(*this);
}

void Character::Destruct() {
  // Cleared first, so that an object waiting in the pool holds no pointer to equipment that it
  // doesn't own.
  own_equipment = nullptr;
  if (OutlivesItsScene(*proto))
    Assets::Destroy(&Owner());
  else
    Assets::Release(&Owner());
}

EquipmentManager& Character::equipment_manager() const {
  return own_equipment ? *own_equipment : G::GetEquipment(*configs);
}

// Unlike Setup, this doesn't fall back on the default dress: with none stored, only the skin is
// put on again.
void Character::RefreshEquip() {
  if (const ProtoDress* stored = DressGetStored())
    DressEquip(*stored, false);
  else
    SkinRefresh();
}

void Character::DressEquip(const ProtoDress& dress, bool attach_to_shop) {
  if (is_group) return;
  // Equip calls back into SkinRefresh before the dress is stored below, so during that refresh the
  // equipment still has the previous dress on record.
  if (auto* parts = Owner().Get<CharacterDress>()) parts->Equip(dress);
  EquipmentManager& equipment = equipment_manager();
  if (attach_to_shop)
    equipment.StoreDressInCurrentShop(proto->id, dress);
  else
    equipment.StoreDress(proto->id, dress, nullptr);
}

// An id without a record changes neither the look nor what is stored.
void Character::DressEquip(std::uint32_t dress_id) {
  if (const auto* dress = configs->Find<ProtoDress>(dress_id)) DressEquip(*dress, false);
}

void Character::DressEquipDefault() {
  DressEquip(proto->default_dress);
}

const ProtoDress* Character::DressGetStored() const {
  return equipment_manager().GetStoredDress(proto->id);
}

bool Character::DressIsEquipped(std::uint32_t dress_id) const {
  const ProtoDress* stored = DressGetStored();
  return stored && stored->id == dress_id;
}

const ProtoCharacterSkin* Character::SkinGetStored() const {
  return equipment_manager().GetStoredSkin(proto->id);
}

void Character::SkinEquip(const ProtoCharacterSkin* skin) {
  SkinEquipTemp(skin);
  SkinRememberEquipped();
}

void Character::SkinEquip(std::uint32_t skin_id) {
  SkinEquip(configs->Find<ProtoCharacterSkin>(skin_id));
}

void Character::SkinEquipTemp(const ProtoCharacterSkin* skin) {
  if (is_group) return;
  if (IsValid(skin))
    SkinSet(*skin);
  else
    SkinReset();
  // Gets the same pointer whether the skin was set or reset. Nothing is committed until
  // SkinRememberEquipped is called for the same prototype.
  equipment_manager().OverrideSkinTemp(proto->id, skin);
}

void Character::SkinEquipTemp(std::uint32_t skin_id) {
  SkinEquipTemp(configs->Find<ProtoCharacterSkin>(skin_id));
}

void Character::SkinRememberEquipped() {
  if (!is_group) equipment_manager().OverrideSkinCommit(proto->id);
}

// More than a redraw: by way of SkinEquip it also overrides and commits the skin in the equipment.
void Character::SkinRefresh() {
  SkinEquip(SkinGetStored());
}

void Character::SkinSet(const ProtoCharacterSkin& skin) {
  if (is_group) return;
  ForeachMaterialManager([&](MaterialManager& manager) {
    // A part that the skin doesn't list keeps the material it has. For a listed one, the path of a
    // material goes before the index into the manager's variants.
    const ConfCharacterSkinPart* part = GetFor(&skin, manager.part);
    if (!part) return;
    if (part->skin_material.empty())
      SkinApplyMaterialFromList(manager, part->pick_material_from_list);
    else
      SkinApplyExplicitMaterial(manager, part->skin_material);
  });
}

void Character::SkinReset() {
  if (!is_group) ForeachMaterialManager([](MaterialManager& manager) { manager.OverrideClear(); });
}

void Character::SetMaterial(std::int32_t material_index) {
  ForeachMaterialManager([=](MaterialManager& manager) { manager.SelectMaterial(material_index); });
}

// Hidden ones, too: a character may be dressed before it enters.
void Character::ForeachMaterialManager(const std::function<void(MaterialManager&)>& callback) {
  for (MaterialManager* manager : GetComponentsRecursive<MaterialManager>(Owner())) callback(*manager);
}

void Character::EquipToHand(const std::string& hand, const std::string& animation, const ProtoHandItem& item) {
  if (auto* hands = Owner().Get<CharacterHands>()) hands->Equip(hand, animation, item);
}

void Character::EquipToHands(const Hands& hands) {
  for (const CutsceneCustomizationHand& entry : hands)
    if (const auto* item = configs->Find<ProtoHandItem>(entry.item)) EquipToHand(entry.hand, entry.animation, *item);
}

void Character::UnequipHands(const Hands& hands) {
  auto* own = Owner().Get<CharacterHands>();
  if (!own) return;
  // Clears the named hand whatever it holds now; the item only tells whether the entry counts.
  for (const CutsceneCustomizationHand& entry : hands)
    if (entry.item != 0) own->Clear(entry.hand);
}

void Character::FreeHands() {
  auto* own = Owner().Get<CharacterHands>();
  if (!own) return;
  for (const ProtoHand& hand : proto->hands) own->Clear(hand.name);
}

// Takes the entry by value, because the routine lives on after the loop that started it. An offset
// of 15 frames waits 15 / 30 = 0.5 s, and an offset of 0 equips without a wait.
Task<void> Character::EquipToHandWithFrameOffset(CutsceneCustomizationHand entry) {
  if (entry.frame != 0) co_await Seconds{float(entry.frame) / HAND_FRAMES_PER_SECOND};
  EquipToHands({entry});
}

// The routines run side by side. With offsets of 10 and 20 frames the items come after 1/3 s and
// 2/3 s, while this task waits for the sum, 30 frames or 1 s, which is never less than the longest
// offset.
Task<void> Character::EquipToHandsWithFrameOffset(Hands hands) {
  std::uint32_t frames = 0;
  for (const CutsceneCustomizationHand& entry : hands) {
    if (entry.item == 0) continue;
    StartRoutine(EquipToHandWithFrameOffset(entry));
    frames += entry.frame;
  }
  if (frames != 0) co_await Seconds{float(frames) / HAND_FRAMES_PER_SECOND};
}

bool Character::HaveFocus() const {
  return !proto->head.empty() && !proto->body.empty();
}

// Tests proto before HaveFocus, which dereferences it; it is null until Init has run.
bool Character::HaveHeadAndBody() const {
  return !is_group && proto && HaveFocus();
}

void Character::InitHead() {
  if (!HaveHeadAndBody()) return;
  SceneObject* found_head = FindChild(Owner(), proto->head);
  if (!found_head) return Log::Error("Head not found '" + proto->head + "'");
  SceneObject* found_body = FindChild(Owner(), proto->body);
  if (!found_body) return Log::Error("Body not found '" + proto->body + "'");
  // Assigned only once both are found, so a failed search doesn't set one without the other.
  head = found_head;
  body = found_body;
  // A character that is set up again, as after its time in the pool, already has both focus
  // objects and takes them up instead of adding a second pair.
  if (FindChild(Owner(), "focus")) {
    current_focus = &GetChild<CharacterFocus>(Owner(), "focus");
    next_focus = &GetChild<CharacterFocus>(Owner(), "next_focus");
  } else {
    current_focus = &MakeFocus("focus");
    next_focus = &MakeFocus("next_focus");
  }
}

// Starts the focus at the head and hands it the rotations that head and body have at this moment,
// so both must have been found before.
CharacterFocus& Character::MakeFocus(const std::string& name) {
  SceneObject& focus = SceneObject::Create(name, &Owner());
  focus.transform.SetPosition(head->transform.Position());
  return focus.Add<CharacterFocus>().Init(head->transform.Rotation(), body->transform.Rotation());
}

// Splits one weight by which focus is filled. With 0.25: from one to the other, focus_weight is 1
// and between_focus_weight 0.25; towards a first focus they are 0.25 and 1; away from the last,
// 0.75 and 0. With both empty, the old weights stay.
void Character::UpdateFocusWeight(float weight) {
  if (!current_focus) return;
  const bool from = !current_focus->IsEmpty(), to = !next_focus->IsEmpty();
  if (from && to) {
    focus_weight = 1;
    between_focus_weight = weight;
  } else if (to) {
    focus_weight = weight;
    between_focus_weight = 1;
  } else if (from) {
    focus_weight = 1 - weight;
    between_focus_weight = 0;
  }
}

Quat Character::LerpFocusRotation(Quat origin, Quat current, Quat next) const {
  // The inner step picks a direction between the two focuses, the outer one blends it with the
  // origin; at focus_weight 0 the origin comes back.
  return Quat::Slerp(origin, Quat::Slerp(current, next, between_focus_weight), focus_weight);
}

// Takes the head's present rotation as the origin and writes the blend over it. The body's
// rotation is only an input and isn't changed.
void Character::FocusUpdate() {
  if (!current_focus || !head || !body || !HaveHeadAndBody()) return;
  const Quat head_rotation = head->transform.Rotation(), body_rotation = body->transform.Rotation();
  const Quat current = current_focus->GetFocusRotation(body_rotation, head_rotation).head;
  const Quat next = next_focus->GetFocusRotation(body_rotation, head_rotation).head;
  head->transform.SetRotation(LerpFocusRotation(head_rotation, current, next));
}

void Character::OnPointerDown(PointerEvent& event) {
  // Pointers numbered above 0 are ignored in all three handlers, so they neither start a tap nor
  // cancel one.
  if (event.pointer <= 0) OnTapEvent(Owner(), EnumTap::DOWN, event.hit.Get());
}

void Character::OnPointerUp(PointerEvent& event) {
  if (event.pointer <= 0) CancelTap(EnumTap::UP);
}

void Character::OnDrag(PointerEvent& event) {
  // Measured from where the press began, not from the last event, so listeners hear DRAG again for
  // each drag event that is still more than 100 pixels away.
  if (event.pointer <= 0 && (event.position - event.press_position).Length() > CHARACTER_DRAG_PIXELS)
    CancelTap(EnumTap::DRAG);
}

// The result points into the character's own list of facts and is good only as long as that list
// is unchanged.
const ProtoCharacterFact* CharacterExtension::GetProtoFact(const ProtoCharacter& character, std::uint32_t fact_number) {
  const auto found = std::ranges::find(character.facts, fact_number, &ProtoCharacterFact::number);
  return found == character.facts.end() ? nullptr : &*found;
}

std::string CharacterExtension::GetFact(const ProtoCharacter& character, std::uint32_t fact_number) {
  const ProtoCharacterFact* fact = GetProtoFact(character, fact_number);
  return fact ? fact->text() : std::string();
}

// 0 means the first emotion, an unknown pose or an empty list alike, which is why GetEmotion tests
// for an empty list before it indexes.
std::int32_t ProtoCharacterExtension::GetEmotionIndex(const ProtoCharacter& character, const std::string& pose) {
  const auto found = std::ranges::find(character.emotions, pose, &ProtoCharacterEmotion::pose);
  return found == character.emotions.end() ? 0 : std::int32_t(found - character.emotions.begin());
}

const ProtoCharacterEmotion* ProtoCharacterExtension::GetEmotion(const ProtoCharacter& character,
                                                                 const std::string& pose) {
  return character.emotions.empty() ? nullptr : &character.emotions[std::size_t(GetEmotionIndex(character, pose))];
}

}  // namespace game
