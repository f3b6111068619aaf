// The windows of a season. Its record names a window for each purpose.
#include "battlepass/battle_pass.h"
#include "battlepass/battle_pass_hub.h"
#include "battlepass/season_window.h"
#include "battlepass/tickets/ui_battle_pass_golden_ticket_base.h"
#include "battlepass/windows/ui_battle_pass_all_rewards.h"
#include "battlepass/windows/ui_battle_pass_main_base.h"
#include "battlepass/windows/ui_battle_pass_with_timer.h"
#include "common/g.h"
#include "progression/inventory/inventory.h"
#include "progression/progression_windows.h"
#include "progression/rewards/conditional_rewards.h"
#include "records/progression/stock_enums.h"
#include "records/world/characters.h"
#include "ui/rewards/ui_conditional_reward.h"
#include "ui/ui.h"
#include "ui/windows/window_class.h"
#include "world/wardrobe/clothes_reward.h"

namespace game {
namespace {

using Action = BattlePass::Action;

// Open calls `and_then` at once when the season has no such window.
template <class Window = UIBattlePassBase>
void Open(BattlePass& pass, const ConfUI& window, OpenOptions<Window> options = {}) {
  if (window.ui_class.empty()) {
    if (options.and_then) options.and_then();
    return;
  }
  options.init = [&pass, init = std::move(options.init)](Window& opened) {
    opened.conf = pass.GetProto();
    opened.battle_pass = &pass;
    if (init) init(opened);
  };
  UI::OpenAsync<Window>(window, std::move(options)).Forget();
}

// A newer season may name a main window that this version lacks. The plain one shows every track.
const ConfUI& MainWindow(const ProtoBattlePass& season) {
  static const ConfUI plain = [] {
    ConfUI window;
    window.ui_class = UIBattlePass::NAME;
    return window;
  }();
  const std::string& own = season.main_ui.ui_class;
  return own.empty() || WindowClass::Find(own) ? season.main_ui : plain;
}

bool IsOpen(const ConfUI& window, std::int32_t state_mask) {
  return !window.ui_class.empty() && UI::Find(window, state_mask);
}

}  // namespace

void BattlePass::OpenWelcomeUI() {
  Open(*this, proto.welcome);
}

void BattlePass::OpenMainUI(std::function<void(UIBattlePassMainBase&)> init) {
  Open<UIBattlePassMainBase>(*this, MainWindow(proto), {.init = std::move(init)});
}

void BattlePass::CloseMainUI() {
  if (!proto.main_ui.ui_class.empty()) UI::CloseExisting(MainWindow(proto));
}

bool BattlePass::IsMainUIOpened() const {
  return IsOpen(MainWindow(proto), UI::Open);
}

void BattlePass::OpenGuideGeneralUI() {
  Open(*this, proto.guide_general);
}

void BattlePass::OpenGuideEarnMedalsUI() {
  Open(*this, proto.guide_earn_medals);
}

// Some of the windows that ask for it are dialogs as well.
void BattlePass::OpenGuideGoldenTicketUI() {
  Open(*this, proto.guide_golden_ticket_ui, {.wait_other_ui = false});
}

void BattlePass::OpenGoldenTicketInfoUI(ShowOptions options) {
  Open(*this, proto.golden_ticket_info,
       {.and_then = std::move(options.on_close), .wait_other_ui = options.wait_other_ui});
}

void BattlePass::OpenGoldenTicketSkipTimeUI(Action and_then, const ItemAmount& reward) {
  Open<UIBattlePassGoldenTicketBase>(
      *this, proto.golden_ticket_skip_time,
      {.init = [reward](auto& window) { window.reward = reward; }, .and_then = std::move(and_then)});
}

void BattlePass::OpenRewardUI(const ItemAmount& reward, const std::string& title, const std::string& bottom_text,
                              Action and_then) {
  const Action then = [this, and_then = std::move(and_then)] { ShowConditionalRewardIfNecessary(and_then); };
  if (reward.proto_id == std::uint32_t(EnumStock::COLLECTION_CARD)) return ShowWonCards(reward, then);
  const auto init = [=](UIBattlePassRewardBase& window) {
    window.reward = reward;
    window.title_text = title;
    window.bottom_text = bottom_text;
  };
  if (const auto* dress = hub.configs.Find<ProtoDress>(reward.proto_id)) return OpenDressRewardUI(*dress, then);
  const bool is_avatar = hub.configs.Find<ProtoBattlePassPlayerAvatar>(reward.proto_id) != nullptr;
  const ConfUI& window = is_avatar ? proto.reward_avatar_ui : proto.reward_ui;
  Open<UIBattlePassRewardBase>(*this, window, {.init = init, .and_then = then});
}

void BattlePass::OpenDressRewardUI(const ProtoDress& dress, Action and_then) {
  const auto init = [&dress](UIClothesReward& window) { window.dress_proto = &dress; };
  if (proto.reward_dress_ui.ui_class.empty()) return and_then();
  UI::OpenAsync<UIClothesReward>(proto.reward_dress_ui, {.init = init, .and_then = std::move(and_then)}).Forget();
}

void BattlePass::OpenEndingUI() {
  Open(*this, proto.ending, {.and_then = [this] { MarkOutroRewardsCollected(); }});
}

void BattlePass::OpenEndingWithRewardsUI(std::vector<ClaimedReward> rewards) {
  const Action after_collect_all = [this] {
    MarkOutroRewardsCollected();
    ShowConditionalRewardIfNecessary([this] { OpenEndingUI(); });
  };
  if (!WindowClass::Find(proto.ending_with_reward.ui_class)) return after_collect_all();
  Open<UIBattlePassEndingWithRewardsBase>(*this, proto.ending_with_reward, {.init = [=](auto& window) {
    window.rewards = rewards;
    window.after_collect_all = after_collect_all;
  }});
}

bool BattlePass::IsEndingUIOpen() const {
  return IsOpen(proto.ending_with_reward, UI::Any) || IsOpen(proto.ending, UI::Any) ||
         UI::Exists<UIBattlePassAllRewards>();
}

// What the ticket brings ends with the season. Whoever asks for one afterwards sees the ending, as from the icon.
bool BattlePass::GoToEnding() {
  if (GetProgress().IsVip() || !IsFinishedOrTimedOut()) return false;
  GetProgress().force_outro = true;
  CloseMainUI();
  return true;
}

void BattlePass::MarkOutroRewardsCollected() {
  GetProgress().SetOutroRewardsCollected(true);
}

void BattlePass::ShowConditionalRewardIfNecessary(Action on_collect) {
  const auto added =
      G::self->conditional_rewards->TryDequeueActivityAppliedReward(EnumActivityType::BattlePass, Info.id);
  if (added)
    UIConditionalReward::Open(*added, std::move(on_collect));
  else if (on_collect)
    on_collect();
}

}  // namespace game
