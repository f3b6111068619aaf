#include "world/quests/windows/ui_quest_reward.h"

#include "common/g.h"
#include "common/l.h"
#include "progression/collections/windows/ui_collection_gain_cards.h"
#include "records/progression/stock.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/sprite_variants.h"
#include "world/characters/avatars/avatars.h"
#include "world/quests/quest_pack.h"
#include "world/quests/windows/ui_quest_list.h"
#include "world/quests/windows/ui_quest_progress_bar.h"

namespace game {

void UIQuestReward::ShowForPendingReward(QuestPack& pack, std::function<void()> start_animation, Vec3 start_position) {
  const std::vector<ItemAmount> items =
      UIExtensions::SeparateAvailableItems(pack.rewards->GetPendingMilestone().rewards);
  UI::OpenAsync<UIQuestReward>([=, &pack](UIQuestReward& window) {
    window.rewards = items;
    window.start_animation = start_animation;
    window.start_position = start_position;
    window.pack = &pack;
  }).Forget();
}

void UIQuestReward::Start() {
  UIGiftBox::Start();
  ShowLook(pack->state == EnumQuestState::Complete);
  UIExtensions::SetAvatar(GetChild("texture_render/pivot"), GetAvatarSpec());
}

void UIQuestReward::ShowLook(bool is_chapter_complete) {
  EnsureComponent<SpriteVariants>().SetVariant(is_chapter_complete);
  const std::string title = is_chapter_complete ? L::T("Глава прочитана") : L::T("Твоя награда");
  ChildText("ui_safe_area/title_txt", title);
  ChildText("ui_safe_area/title_pink_txt", title);
  const auto show_one = [&](const char* for_chapter, const char* for_milestone) {
    GetChild(for_chapter).SetActive(is_chapter_complete);
    GetChild(for_milestone).SetActive(!is_chapter_complete);
  };
  show_one("ui_safe_area/title_pink_txt", "ui_safe_area/title_txt");
  show_one("vfx_change_pivot/reward_box_charge_vfx", "vfx_change_pivot/reward_blue_box_charge_vfx");
  show_one("vfx_shining_pivot/reward_box_loop_shining_vfx", "vfx_shining_pivot/reward_blue_box_loop_shining_vfx");
}

void UIQuestReward::CollectRewards() {
  pack->rewards->CheckPendingRewards(1);
  G::self->SaveStateAsync().Forget();

  // Cards don't fly to the HUD: the first one is handed to the collections' window.
  std::vector<SceneObject*> flying_slots;
  std::vector<ItemAmount> flying;
  std::function<void()> show_card;
  for (std::size_t i = 0; i < slots.size(); ++i) {
    if (rewards[i].proto_id != std::uint32_t(EnumStock::COLLECTION_CARD)) {
      flying_slots.push_back(slots[i]);
      flying.push_back(rewards[i]);
    } else if (!show_card) {
      const Ref<SceneObject> card_icon = &CloneTpl(game::GetChild(*slots[i], "icon_placeholder"));
      card_icon->SetParent(UI::flight_reward.Get(), Keep::World);
      show_card = [card = rewards[i], card_icon] { UICollectionGainCards::Open(card, card_icon.Get()); };
    }
  }
  UI::Close<UIQuestList>(true);
  UI::Close<UIQuestProgressBar>(true);
  CloseWithFlight(flying_slots, flying, show_card);
}

}  // namespace game
