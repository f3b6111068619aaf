#include "world/quests/windows/ui_quest_reward.h"

#include "common/g.h"
#include "common/l.h"
#include "progression/inventory/inventory.h"
#include "ui/rewards/cards_apart.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/sprite_variants.h"
#include "ui/windows/failures.h"
#include "world/characters/avatars/avatars.h"
#include "world/idle/game_mode_idle.h"
#include "world/quests/quest_pack.h"
#include "world/quests/windows/ui_quest_list.h"
#include "world/quests/windows/ui_quest_progress_bar.h"

namespace game {

void UIQuestReward::ShowForPendingReward(QuestPack& pack, std::function<void()> start_animation, Vec3 start_position) {
  const SettledItems items =
      Inventory::OpenBoosterBoxIfExists(pack.rewards->GetPendingMilestone().rewards, *G::self->conf);
  const auto init = [=, &pack](UIQuestReward& window) {
    window.rewards = items;
    window.start_animation = start_animation;
    window.start_position = start_position;
    window.pack = &pack;
  };
  const auto leave_bar = [] {
    if (HasFailed(WindowClass::Of<UIQuestReward>()))
      UI::Close<UIQuestProgressBar>({.immediately = true});  // who opened it pays
  };
  UI::OpenAsync<UIQuestReward>({.init = init, .and_then = leave_bar}).Forget();
}

bool UIQuestReward::IsUnderWay() {
  return UI::Exists<UIQuestReward>() || UI::RequiresUserInteraction();
}

void UIQuestReward::Start() {
  UIGiftBox::Start();
  const bool is_last_chest = pack->rewards->GetPendingMilestoneIndex() == pack->rewards->GetMilestonesCount() - 1;
  ShowLook(is_last_chest && pack->state == EnumQuestState::Complete);
  UIExtensions::SetAvatar(Part("texture_render/pivot"), GetAvatarSpec());
}

void UIQuestReward::ShowLook(bool is_chapter_complete) {
  EnsureComponent<SpriteVariants>().SetVariant(is_chapter_complete);
  const std::string title = is_chapter_complete ? L::T("Глава прочитана") : L::T("Твоя награда");
  Part("ui_safe_area/title_txt").Write(title);
  Part("ui_safe_area/title_pink_txt").Write(title);
  const auto show_one = [&](const char* for_chapter, const char* for_milestone) {
    Part(for_chapter).Show(is_chapter_complete);
    Part(for_milestone).Show(!is_chapter_complete);
  };
  show_one("ui_safe_area/title_pink_txt", "ui_safe_area/title_txt");
  show_one("vfx_change_pivot/reward_box_charge_vfx", "vfx_change_pivot/reward_blue_box_charge_vfx");
  show_one("vfx_shining_pivot/reward_box_loop_shining_vfx", "vfx_shining_pivot/reward_blue_box_loop_shining_vfx");
}

// The HUD comes first, since its counters are where the rewards fly to.
void UIQuestReward::CollectRewards() {
  UI::Close<UIQuestList>({.immediately = true});
  UI::Close<UIQuestProgressBar>({.immediately = true});
  G::self->idle_mode->OpenIdleHud([self = Ref(this)] {
    if (self) self->Pay();
  });
}

void UIQuestReward::Pay() {
  pack->rewards->CheckPendingRewards(1);
  G::self->SaveStateAsync().Forget();
  const CardsApart flight(slots, rewards, {});
  CloseWithFlight(flight.slots, flight.rewards, flight.then);
}

}  // namespace game
