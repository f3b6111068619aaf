// Character ties an instance of a character's layout to its prototype. Through it the world, cutscenes, dialogs and
// windows dress the character, put things into its hands, turn its head and hear of taps on it.
//
// A group is a root whose children are whole characters of one prototype. Its root wears, holds and turns nothing.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/base/task.h"
#include "engine/input/pointer_events.h"
#include "engine/scene/component.h"
#include "records/world/characters.h"
#include "records/world/locations_enums.h"

namespace game {

class CharacterFocus;
class Configs;
class EquipmentManager;
class MaterialManager;
class WorldScene;

struct CharacterOptions {
  std::string suffix = {};                // of its object's name
  EquipmentManager* equipment = nullptr;  // none: the player's
  bool passive = false;                   // only shown: it plays no idle cutscene
  bool is_group = false;
  bool keeps_name = false;
  std::string force_idle_cutscene = {};  // in place of the record's
};

class Character final : public Component, public PointerDownHandler, public PointerUpHandler, public DragHandler {
 public:
  enum class PrefabKind : std::int32_t { Emotion = 0, Base = 1, Shop = 2, Fact = 3 };
  using TapEventDelegate = Event<SceneObject& /*character*/, EnumTap, SceneObject* /*tapped*/>;
  using Hands = std::vector<CutsceneCustomizationHand>;

  // A character that is set up without equipment wears what the player has chosen.
  static Character& Load(const ProtoCharacter& proto, Configs& configs, const std::string& prefab,
                         CharacterOptions options = {});
  static Character& Setup(SceneObject& object, const ProtoCharacter& proto, Configs& configs,
                          const CharacterOptions& options = {});
  static bool IsGroup(const ProtoCharacter& proto);
  void Init(const ProtoCharacter& proto, Configs& configs, bool is_group, bool passive);
  void Destruct();  // back to the pool

  // Place and state in which cutscenes have left the character
  void GetInitinitialStateFromIdleCutscene();
  void StateFromCutscene(Configs& configs, std::uint32_t cutscene_id, WorldScene& world_scene);

  // Dresses that the character is given to wear are stored as its choice.
  void RefreshEquip();
  void DressEquip(const ProtoDress& dress, bool attach_to_shop);
  void DressEquip(std::uint32_t dress_id);
  void DressEquipDefault();
  const ProtoDress* DressGetStored() const;
  bool DressIsEquipped(std::uint32_t dress_id) const;

  // Skins; none is the look of the layout.
  const ProtoCharacterSkin* SkinGetStored() const;
  void SkinEquip(const ProtoCharacterSkin* skin);
  void SkinEquip(std::uint32_t skin_id);
  void SkinEquipTemp(const ProtoCharacterSkin* skin);  // not saved until it is remembered
  void SkinEquipTemp(std::uint32_t skin_id);
  void SkinRememberEquipped();
  void SkinRefresh();
  void SkinSet(const ProtoCharacterSkin& skin);
  void SkinReset();
  void SetMaterial(std::int32_t material_index);  // of a group's members, too

  // Hands. Entries without an item are left out.
  void EquipToHand(const std::string& hand, const std::string& animation, const ProtoHandItem& item);
  void EquipToHands(const Hands& hands);
  void UnequipHands(const Hands& hands);
  void FreeHands();
  Task<void> EquipToHandWithFrameOffset(CutsceneCustomizationHand entry);  // both run as routines of the character
  Task<void> EquipToHandsWithFrameOffset(Hands hands);

  // Direction in which the character looks
  bool HaveFocus() const;
  bool HaveHeadAndBody() const;
  void ResetFocus() { focus_weight = 0; }
  void UpdateFocusWeight(float weight);
  Quat LerpFocusRotation(Quat origin, Quat current, Quat next) const;

  // Taps
  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void CancelTap(EnumTap tap) { OnTapEvent(Owner(), tap, nullptr); }

  void Start() override;
  void LateUpdate() override { FocusUpdate(); }

  inline static TapEventDelegate OnTapEvent;

  const ProtoCharacter* proto = nullptr;
  CutscenePoint idle_cutscene_point = CutscenePoint::NONE;
  Ref<SceneObject> head, body;
  Ref<CharacterFocus> next_focus, current_focus;
  Configs* configs = nullptr;
  float focus_weight = 0;          // of the focus against the animation
  float between_focus_weight = 0;  // from the current focus to the next
  bool is_group = false;
  bool passive = false;  // only shown: it plays no idle cutscene
  std::uint32_t idle_cutscene = 0;

  EquipmentManager& equipment_manager() const;

 private:
  static void InitGroup(SceneObject& object, const ProtoCharacter& proto, Configs& configs, CharacterOptions options);
  void InitAnimation();
  void DressInit();
  void InitHands();
  void InitHead();
  CharacterFocus& MakeFocus(const std::string& name);
  void FocusUpdate();
  void ForeachMaterialManager(const std::function<void(MaterialManager&)>& callback);

  // `own_equipment` is null for the player's equipment: a restart makes that anew, while characters wait in the pool.
  EquipmentManager* own_equipment = nullptr;
};

Character* FindCharacter(std::uint32_t proto_id);  // in the world that is loaded
// EquipDress dresses the character that the dress is made for, in the current clothing shop. It does nothing while
// there is no world.
void EquipDress(const ProtoDress& dress);

namespace CharacterExtension {

const ProtoCharacterFact* GetProtoFact(const ProtoCharacter& character, std::uint32_t fact_number);
std::string GetFact(const ProtoCharacter& character, std::uint32_t fact_number);  // empty if there is none

}  // namespace CharacterExtension

namespace ProtoCharacterExtension {

// GetEmotion returns the first emotion for one that the character lacks, and null if it has none at all.
std::int32_t GetEmotionIndex(const ProtoCharacter& character, const std::string& pose);
const ProtoCharacterEmotion* GetEmotion(const ProtoCharacter& character, const std::string& pose);

}  // namespace ProtoCharacterExtension

}  // namespace game
