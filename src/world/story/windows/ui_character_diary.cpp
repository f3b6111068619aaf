/*
 * Fills one plate for each character in the diary's settings and counts those already met. Having
 * met someone is not stored here but follows from having at least one fact about them. A met
 * character's plate opens the fact card over the page, and the back button leads to the quest
 * list.
 */
#include "world/story/windows/ui_character_diary.h"

#include "common/g.h"
#include "common/l.h"
#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "progression/pets.h"
#include "records/progression/rewards.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "save/settings_of.h"
#include "ui/ui_extensions.h"
#include "world/characters/character_facts.h"
#include "world/cutscenes/windows/ui_cutscene_character_fact.h"

namespace game {

void UICharacterDiary::Start() {
  SetupTabs("character_btn");
  Configs& configs = *G::self->conf;
  std::vector<std::uint32_t> characters = SettingsOf<ConfCharacterDiary>(configs, "@character_diary").items;
  // Ids without a record go first, because SetCharacter needs the record and the total shown
  // should not include them.
  std::erase_if(characters, [&configs](std::uint32_t id) { return !configs.Find<ProtoCharacter>(id); });
  std::int32_t met = 0;
  for (std::size_t i = 0; i < characters.size(); ++i) met += SetCharacter(PlateAt(i), characters[i]);
  ShowCount(L::T("Встречено персонажей"), met, std::int32_t(characters.size()));
}

// PlateAt returns one of the layout's own plates, or else a copy of the first.
SceneObject& UICharacterDiary::PlateAt(std::size_t index) {
  // Plates are numbered from 01, so index 0 finds 01 and index 9 finds 10.
  constexpr const char* PLATE = "ui_safe_area/scroll_view/viewport/icons/content/character_plate_diary_{0:00}";
  const Place plate = FindPart(Format(PLATE, {index + 1}));
  return plate ? plate : Place(CloneTpl(Part(Format(PLATE, {1}))));
}

bool UICharacterDiary::SetCharacter(Place plate, std::uint32_t character_id) {
  Configs& configs = *G::self->conf;
  const auto& character = configs.Get<ProtoCharacter>(character_id);
  const bool is_met = !G::self->character_facts->GetFacts(character_id).empty();

  // The press is wired for strangers too, but the button below is disabled for them. The lambda
  // keeps a reference, so the record must outlive the plate.
  plate["character_plate_anim"].OnQuietPress([this, &character] { ShowFacts(character); });
  plate["character_plate_anim"].As<Button>().SetEnabled(is_met);
  plate["character_plate_anim/image/text_plate/text_container/text"].Write(
      is_met ? Pets::ApplyPetNames(configs, character.name()) : "???");
  const std::string portrait = is_met ? character.avatar : "icons/character_icon/close_character_icon";
  auto& image = plate["character_plate_anim/image/avatar_container/mask/image"].As<Image>();
  UIExtensions::SetImage(image, portrait, SpriteFit::PreserveHeight);
  // A met character may have an empty avatar; the image is then switched off.
  image.SetEnabled(!portrait.empty());
  return is_met;
}

void UICharacterDiary::ShowFacts(const ProtoCharacter& character) {
  // Ignores a press while input is blocked, so that no card opens in the middle of something else.
  if (!UI::input_enabled()) return;
  UIExtensions::YieldTempTo<UICutsceneCharacterFact>(*this, [&character](UICutsceneCharacterFact& card) {
    card.Init(*G::self->conf, character.id, UICutsceneCharacterFact::NO_NEW_FACT, {});
  });
}

// Returning true marks the press as handled.
bool UICharacterDiary::OnAndroidBack() {
  ShowQuestList();
  return true;
}

}  // namespace game
