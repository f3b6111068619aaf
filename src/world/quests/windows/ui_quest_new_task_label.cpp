#include "world/quests/windows/ui_quest_new_task_label.h"

#include "common/g.h"
#include "core/log.h"
#include "core/text/format.h"
#include "progression/pets.h"
#include "records/progression/stories.h"
#include "save/configs.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui_extensions.h"
#include "world/quests/quest_system.h"
#include "world/quests/windows/ui_quest_list.h"

namespace game {

void UIQuestNewTaskLabel::ShowOnce(std::vector<std::uint32_t> quest_ids, Configs& configs) {
  if (quest_ids.empty() || is_loading || UI::Exists<UIQuestNewTaskLabel>()) return;
  DoShow(std::move(quest_ids), &configs).Forget();
}

Task<void> UIQuestNewTaskLabel::DoShow(std::vector<std::uint32_t> quest_ids, Configs* configs) {
  is_loading = true;
  const Subscription loading([] { is_loading = false; });  // however it ends: the HUD waits for it
  auto opening = UI::OpenAsync<UIQuestNewTaskLabel>(
      {.init = [=](UIQuestNewTaskLabel& label) { label.Init(quest_ids, *configs); }});
  co_await opening.ToItsEnd();
}

void UIQuestNewTaskLabel::Init(const std::vector<std::uint32_t>& quest_ids, Configs& configs) {
  constexpr const char* slot_paths[] = {"ui_safe_area/getting_quest/task_ticket_anchor/task_ticket",
                                        "ui_safe_area/getting_quest/task_ticket_anchor_2/task_ticket_2",
                                        "ui_safe_area/getting_quest/task_ticket_anchor_3/task_ticket_3"};
  if (quest_ids.size() > std::size(slot_paths))
    Log::Error(Format("Too many mentioned quests: {0} vs. maximum {1}", {quest_ids.size(), std::size(slot_paths)}));

  for (std::size_t i = 0; i < std::size(slot_paths); ++i) {
    const Place ticket = Part(slot_paths[i]);
    ticket->Parent()->SetActive(i < quest_ids.size());
    if (i >= quest_ids.size()) continue;
    const auto& quest = configs.Get<ProtoQuest>(quest_ids[i]);
    ticket["slot/text_ticket"].Write(Pets::ApplyPetNames(configs, quest.name()));
    UIExtensions::SetQuestIcon(ticket["slot/flower_icon"], quest.preview_image);
    UIQuestList::FillProgressBar(ticket["slot/scrollbar"], quest.id);
    const Quest* begun = G::InGame() ? G::self->all_quests()->GetById(quest.id) : nullptr;
    ticket["slot/news"].Show(!begun || begun->GetCompleteTasksCount() == 0);  // its next step is no news
  }
  duration = GetDuration(quest_ids.size());
}

float UIQuestNewTaskLabel::GetDuration(std::size_t quests) {
  return quests == 1 ? 1.7f : quests == 2 ? 2.5f : 3.4f;
}

// Start closes the label at once: its whole appearance is its closing animation.
void UIQuestNewTaskLabel::Start() {
  anims->manual = true;
  anims->AnimationClose = UIAppearAnimations::StateOpen;
  anims->helper->INPUT_BLOCK_TIMEOUT_SEC = 4.5f;
  CloseSelf();
  StartRoutine(LetOthersOpenLater());
}

Task<void> UIQuestNewTaskLabel::LetOthersOpenLater() {
  co_await Seconds{duration};
  anims->BlockOtherUIs(false);
}

}  // namespace game
