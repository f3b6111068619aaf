/*
 * Fills the window that follows a purchase of the season's ticket. Start picks a layout from
 * row->look, and the ways of filling it share one frame with title, continue button and avatar.
 * The parts for lives and the booster depend on the gifts in request.runtime_info, which GetAmount
 * looks up, and those for waiting on the active season. Both row and request have to be set before
 * Start, which reads them at once. The continue button leads to Claim, which may first reveal the
 * rows or send the icons flying before the window closes.
 */
#include "battlepass/tickets/ui_billing_result_golden_ticket.h"

#include <algorithm>

#include "battlepass/battle_pass_hub.h"
#include "battlepass/tickets/ticket_contents.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/motion/animator.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/stock_regenerators.h"
#include "records/shop/shop.h"
#include "save/configs.h"
#include "script/nodes/flow_nodes.h"
#include "shop/offers/kinds/store_packs.h"
#include "ui/loading/ui_long_loading_indicator.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/sound/sound.h"
#include "ui/widgets/continue_button.h"

namespace game {
namespace {

// Not every season lets players wait.
bool EndsWait(bool for_tasks) {
  // Without an active season there is no config to ask, so the answer is false and the callers
  // hide their line about waiting.
  const BattlePass* const pass = G::self->battle_pass_hub->FindActive();
  if (!pass) return false;
  const ProtoBattlePass& season = *pass->GetProto();
  return for_tasks ? TicketContents::EndsWaitForTasks(season) : TicketContents::EndsWaitForRewards(season);
}

}  // namespace

void UIBillingResultGoldenTicket::Start() {
  UILongLoadingIndicator::Close();
  // The layouts name their title and button differently, so the paths are chosen along with the
  // way of filling. The default serves both Rows and Revealed, which differ only in where the rows
  // hang.
  switch (row->look) {
    case Look::Icons: SetupFrame("title", "continue_btn_anchor/continue_btn_anim/continue_btn"); return FillIcons();
    case Look::Plates:
      SetupFrame("title/text", "continue_btn_anchor/continue_btn_anim/continue_btn");
      return FillPlates();
    default:
      SetupFrame("ui_safe_area/title_txt", "continue_btn_anchor/continue_btn");
      return FillRows(Part(row->look == Look::Revealed ? "reward_layouts/layout_05" : "reward_layout"));
  }
}

std::int64_t UIBillingResultGoldenTicket::GetAmount(EnumStock item) const {
  // An item that the ticket did not bring counts as 0, which the callers take as the sign to hide
  // its part. Only the first entry with this id is read, so amounts split over two entries would
  // not be added up.
  const SettledItems& gifts = request.runtime_info->ticket_gifts;
  const auto found = std::ranges::find(gifts, std::uint32_t(item), &ItemAmount::proto_id);
  return found != gifts.end() ? found->amount : 0;
}

std::string UIBillingResultGoldenTicket::GetTitle() const {
  return request.IsSuccess() ? L::T("Поздравляем с покупкой Королевской карты!") : ResultTitle();
}

void UIBillingResultGoldenTicket::SetupFrame(const char* title_path, const char* button_path) {
  Part(title_path).Write(GetTitle());
  MakeContinueButton(Part(button_path), [this] { Claim(); });
  SetupAvatar();
}

void UIBillingResultGoldenTicket::FillIcons() {
  // The default limit is taken as the one before the purchase, and the gift is added on top: with
  // a limit of 5 and a gift of 3 the text says 8 instead of 5.
  const std::int64_t lives = G::self->player_lives->default_max_value();
  const std::int64_t more = GetAmount(EnumStock::M3_LIFE_MAX);
  Part("bottom_text").Write(L::T("{0} жизней вместо {1} и доступ к особым наградам!", {lives + more, lives}));
  Part("bottom_text").Show(more > 0);
  Part("reward_icons/icon_booster_5moves/text_counter")
      .Write(Format("x{0}", {GetAmount(EnumStock::M3_BOOSTER_BONUS_MOVES)}));
  ShowLives(Part("reward_icons/icon_heart_after/text_hearts_after"));
}

// Texts are written whether or not their row is shown, so the order of Write and Show does not
// matter here. The rows are addressed relative to the given place, because two looks keep them
// under different parents.
void UIBillingResultGoldenTicket::FillRows(Place rows) {
  const auto write = [rows](const char* path, std::string text) { rows[path].Write(std::move(text)); };
  rows["reward_01"].Show(GetAmount(EnumStock::M3_LIFE_MAX) > 0);
  write("reward_01/reward_01/counter_txt", L::T("Лимит жизней увеличен"));
  ShowLives(rows["reward_01/reward_01/icon_placeholder/text_hearts_after"]);
  rows["reward_02"].Show(GetAmount(EnumStock::M3_BOOSTER_BONUS_MOVES) > 0);
  write("reward_02/reward_01/counter_txt", L::T("Уникальный бустер в подарок!"));
  write("reward_02/reward_01/icon_placeholder/text_counter",
        Format("x{0}", {GetAmount(EnumStock::M3_BOOSTER_BONUS_MOVES)}));
  write("reward_03/reward_01/counter_txt", L::T("Особенная рамка и имя"));
  write("reward_03/reward_01/icon_placeholder/text_counter", L::T("Вы"));
  // has_quests chooses both the question to the season and the caption below, so the two must be
  // changed together.
  rows["reward_04"].Show(EndsWait(row->has_quests));
  write("reward_04/reward_01/counter_txt",
        row->has_quests ? L::T("Постоянные квесты без тайм-аута") : L::T("Награды без тайм-аута"));
  write("reward_05/reward_01/counter_txt", L::T("Подарок коллегам по клубу"));
  rows["reward_05"].Show(TicketContents::TreatsTheClub());
  if (row->lists_boosters) ListOtherGifts(rows["rewards_booster"]);
}

void UIBillingResultGoldenTicket::ListOtherGifts(Place places) {
  // A copy, because the entries erased below must stay in the request, where GetAmount still looks
  // for them.
  SettledItems others = request.runtime_info->ticket_gifts;
  std::erase_if(others, [](const ItemAmount& gift) {
    return EnumStock(gift.proto_id) == EnumStock::M3_LIFE_MAX ||
           EnumStock(gift.proto_id) == EnumStock::M3_BOOSTER_BONUS_MOVES;  // they have rows of their own
  });
  while (places->ChildCount() < std::ssize(others)) CloneTpl(places->Child(places->ChildCount() - 1));
  // There is a place for every gift by now: with 2 children and 4 gifts the last child was cloned
  // twice, so the layout needs at least one child to start from. With 4 children and 2 gifts,
  // hiding them first leaves the 2 spare ones out of sight.
  SetActiveAllChildren(places, false);
  for (std::size_t i = 0; i < others.size(); ++i) {
    const Place place = places->Child(int(i));
    place.Show();
    place["reward_01/icon_placeholder/text_counter"].Write(UIRewardUtils::GetRewardName(others[i], false));
    place["reward_01/icon_placeholder"].Draw(UIRewardUtils::GetIcon(others[i], false), SpriteFit::PreserveHeight);
  }
}

// Plates 2, 4 and 7 depend on nothing and get no call to Show, while the others are hidden when
// the ticket or the season lacks what they promise.
void UIBillingResultGoldenTicket::FillPlates() {
  Part("plate_03_anchor/plate_03_anim/text_01").Write(L::T("Лимит жизней увеличен"));
  ShowLives(Part("plate_03_anchor/plate_03_anim/image_02/text"));
  Part("plate_03_anchor").Show(GetAmount(EnumStock::M3_LIFE_MAX) > 0);
  Part("plate_05_anchor").Show(GetAmount(EnumStock::M3_BOOSTER_BONUS_MOVES) > 0);
  Part("plate_05_anchor/plate_05_anim/text_01").Write(L::T("Уникальный бустер в подарок!"));
  Part("plate_02_anchor/plate_02_anim/text_01").Write(L::T("Особенная рамка и имя"));
  Part("plate_02_anchor/plate_02_anim/image_01/text").Write(L::T("Вы"));
  Part("plate_01_anchor").Show(EndsWait(false));
  Part("plate_01_anchor/plate_01_anim/text_01").Write(L::T("Награды без тайм-аута"));
  Part("plate_06_anchor/plate_06_anim/text_01").Write(L::T("Подарок коллегам по клубу"));
  Part("plate_06_anchor").Show(TicketContents::TreatsTheClub());
  Part("plate_04_anchor/plate_04_anim/text_01").Write(L::T("Открыты премиальные награды"));
  Part("plate_07_anchor/plate_07_anim/text_01").Write(L::T("Супер-радуга до конца сезона!"));
  Part("plate_04_anchor/plate_04_anim/image_02/lock").As<Animator>().SetTrigger("unlock02");
}

void UIBillingResultGoldenTicket::ShowLives(SceneObject& label) {
  // Rows and Plates count up from the old limit. For the other looks both numbers are the same, so
  // the routine writes the new limit once and its loop never runs.
  const std::int64_t old_lives = G::self->player_lives->default_max_value();
  const std::int64_t new_lives = old_lives + GetAmount(EnumStock::M3_LIFE_MAX);
  const bool counts_up = row->look == Look::Rows || row->look == Look::Plates;
  StartRoutine(PlayAnimLives(&label, counts_up ? old_lives : new_lives, new_lives));
}

Task<void> UIBillingResultGoldenTicket::PlayAnimLives(Place label, std::int64_t cur_lives, std::int64_t need_lives) {
  if (label) label.Write(Format("{0:N0}", {cur_lives}));
  // From 5 to 8 lives, the label shows 5 for 1.3 seconds, then 6, 7 and 8 at steps of 0.2 seconds
  // with a sound for each.
  co_await Seconds{1.3f};
  while (cur_lives < need_lives) {
    co_await Seconds{0.2f};
    if (label) label.Write(Format("{0:N0}", {++cur_lives}));
    Sound::PlayOnceAt("sound/ui/bp_goldcard/heart_counter");
  }
}

void UIBillingResultGoldenTicket::Claim() {
  if (row->look == Look::Revealed) {
    auto& animator = EnsureComponent<Animator>();
    // The first tap starts the reveal and goes no further. Taps while it plays end at the next
    // check, so the window closes only once the rows are open.
    if (animator.IsIn(UIAppearAnimations::StateOpened)) animator.Play("open_reward");
    if (!animator.IsIn("opened_reward")) return;
  }
  // The flight starts from this window's own icons, so it has to be set up before CloseSelf.
  if (row->look == Look::Icons) LetIconsFly();
  CloseSelf();
}

void UIBillingResultGoldenTicket::LetIconsFly() {
  anims->can_block_other_uis = false;
  SettledItems items;
  // The order must match that of the places handed over below: first the booster, then the heart.
  // Swapped, each icon would fly with the other's item.
  for (const EnumStock item : {EnumStock::M3_BOOSTER_BONUS_MOVES, EnumStock::M3_LIFE_MAX})
    items.push_back(IInventory::MakeItem(std::uint32_t(item), GetAmount(item)));
  G::self->script_tasks->Add(UIRewardUtils::BuildRewardsFlightScript(
      {Part("reward_icons/icon_booster_5moves"), Part("reward_icons/icon_heart_after")}, items, {}));
}

}  // namespace game
