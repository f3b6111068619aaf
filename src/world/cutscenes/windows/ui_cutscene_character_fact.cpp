/*
 * Fills in the two fact cards. Each Show hands the opened window to Init, which has to run before
 * Start, because Start reads the character and fact number stored there. Start writes the texts,
 * records a new fact, sets up the playground and, if auto_skip is set, starts the timed close. The
 * full card collects its facts with the one for the label last, then reverses them to fill the
 * slots from the top.
 */
#include "world/cutscenes/windows/ui_cutscene_character_fact.h"

#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "engine/canvas/scroll_view.h"
#include "progression/pets.h"
#include "save/configs.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "world/characters/character.h"
#include "world/characters/character_facts.h"
#include "world/cutscenes/windows/ui_character_fact_playground.h"

namespace game {
namespace {

constexpr const char* NEW_FACT_LABEL = "new_fact_text_container/text_container/text";
constexpr const char* FACT_CONTINUE = "continue_btn_anchor/continue_btn_anim/continue_btn";

}  // namespace

// The card keeps the addresses of the store and the character, so both have to outlive it. on_open
// runs last and finds the fields set.
void UICutsceneCharacterFactBase::Init(Configs& store, std::uint32_t character_id, std::uint32_t number,
                                       const OnOpen& on_open) {
  configs = &store;
  character = &store.Get<ProtoCharacter>(character_id);
  fact_number = number;
  if (on_open) on_open(*this);
}

bool UICutsceneCharacterFactBase::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UICutsceneCharacterFactBase::SetupPlayground() {
  auto& playground = AddComponentOnce<UICharacterFactPlayground>(Part("ui_safe_area/playground"));
  // The fields are filled before the routine starts, so it finds them from its first step. On a
  // full card without a new fact, the number passed on is NO_NEW_FACT.
  playground.configs = configs;
  playground.character = character;
  playground.fact_number = fact_number;
  playground.pivot = Place(playground.Owner())["texture_render/pivot"];
  StartRoutine(playground.SetupCharacterAvatar());
}

void UICutsceneCharacterFactBase::Learn() const {
  G::self->character_facts->AddFact(character->id, fact_number);
}

void UICutsceneCharacterFactBase::CloseLaterIfAutomatic() {
  if (auto_skip) StartRoutine(AutoClose());
}

Task<void> UICutsceneCharacterFactBase::AutoClose() {
  co_await Seconds{2};
  CloseSelf();
}

std::string UICutsceneCharacterFactBase::WithPetNames(std::string text) const {
  return Pets::ApplyPetNames(*configs, std::move(text));
}

void UICutsceneCharacterFactFirst::Show(Configs& configs, std::uint32_t character_id, std::uint32_t fact_number,
                                        const OnOpen& on_open) {
  UI::OpenSync<UICutsceneCharacterFactFirst>().Init(configs, character_id, fact_number, on_open);
}

void UICutsceneCharacterFactFirst::Start() {
  Card()["title_text"].Write(WithPetNames(character->name()));
  SetupPlayground();
  // Facts count from 1 and the vector from 0, so fact 1 is facts[0]. Number 0 wraps to a huge
  // position and goes to GetFact, as does one past the end.
  const std::size_t position = fact_number - 1;
  Card()[NEW_FACT_LABEL].Write(position < character->facts.size()
                                   ? character->facts[position].text()
                                   : CharacterExtension::GetFact(*character, fact_number));
  const Place button = Card()[FACT_CONTINUE];
  button.OnPress([this] { CloseSelf(); });
  UIExtensions::SetupContinueButton(button);
  Learn();
  CloseLaterIfAutomatic();
}

void UICutsceneCharacterFact::Show(Configs& configs, std::uint32_t character_id, std::uint32_t fact_number,
                                   OnOpen on_open, bool sync_open) {
  // An async open may call this after Show has returned, so on_open is held by value. configs is
  // held by reference and has to live until then.
  const auto init = [&configs, character_id, fact_number, on_open = std::move(on_open)](UICutsceneCharacterFact& card) {
    card.Init(configs, character_id, fact_number, on_open);
  };
  if (sync_open)
    init(UI::OpenSync<UICutsceneCharacterFact>());
  else
    UI::OpenAsync<UICutsceneCharacterFact>({.init = init}).Forget();
}

void UICutsceneCharacterFact::Start() {
  Card()["name_plate_container/name_plate/text"].Write(WithPetNames(character->name()));
  Card()["scroll_view"].As<ScrollView>().vertical = !have_new_fact();
  FillFacts(CollectFacts());
  if (have_new_fact()) {
    Learn();
    anims->AnimationOpen = NameHash("open_new_fact");
    anims->AnimationClose = NameHash("close_new_fact");
  }
  SetupPlayground();
  Part("ui_safe_area/top_panel_anchor/top_panel_anim/backwards_btn").OnPress([this] { CloseSelf(); });
  const Place button = Card()[FACT_CONTINUE];
  button.OnPress([this] { CloseSelf(); });
  button["image/text"].Write(L::T("Продолжить"));
  CloseLaterIfAutomatic();
}

std::size_t UICutsceneCharacterFact::SlotCount() const {
  return std::max(character->facts.size(), MIN_FACTS_COUNT);
}

std::vector<std::string> UICutsceneCharacterFact::CollectFacts() {
  const std::vector<std::uint32_t> learned = G::self->character_facts->GetFacts(character->id);
  const std::string new_fact = have_new_fact() ? CharacterExtension::GetFact(*character, fact_number) : "";
  std::vector<std::string> facts;
  for (const std::uint32_t number : learned) {
    std::string fact = CharacterExtension::GetFact(*character, number);  // empty if an update has removed it
    // A new fact may have been learned before; its copy is dropped here by its text, and it is
    // added once at the end.
    if (!fact.empty() && fact != new_fact) facts.push_back(std::move(fact));
  }
  ShowCounter(facts.size());
  // Even an empty new_fact is pushed when nothing is known, because FillFacts takes facts.front().
  if (have_new_fact() || facts.empty()) facts.push_back(new_fact);
  return facts;
}

void UICutsceneCharacterFact::ShowCounter(std::size_t learned) {
  const Place counter = Card()["counter_container"];
  counter.Show(!have_new_fact());
  counter["text_01"].Write(L::T("Факты"));
  counter["text_counter_01"].Write(std::to_string(learned));
  counter["text_counter_02"].Write(std::to_string(SlotCount()));
}

void UICutsceneCharacterFact::FillFacts(std::vector<std::string> facts) {
  std::ranges::reverse(facts);
  Card()[NEW_FACT_LABEL].Write(WithPetNames(facts.front()));
  const Place model = Card()["scroll_view/viewport/facts/fact_container_01"];
  // The label holds facts[0], so the slots start at 1. If a character has three facts and all are
  // known, SlotCount is 5: the label shows the last collected, slots 1 and 2 the other two, and
  // slots 3 and 4 stay empty.
  for (std::size_t i = 1; i < SlotCount(); ++i) {
    const Place slot = CloneTpl(model);
    const bool is_known = i < facts.size();
    if (is_known) slot["text_container/text"].Write(WithPetNames(facts[i]));
    for (const char* part : {"plate_mark/mark", "text_container/text"}) slot[part].Show(is_known);
    for (const char* part : {"empty_string", "text_empty_container "}) slot[part].Show(!is_known);
  }
  model.Hide();
  StartRoutine(RebuildList());
}

Task<void> UICutsceneCharacterFact::RebuildList() {
  // The list is switched off and on a frame later, when the cloned slots are already in it.
  co_await NextFrame{};
  const Place list = Card()["scroll_view"];
  list.Hide();
  list.Show();
}

}  // namespace game
