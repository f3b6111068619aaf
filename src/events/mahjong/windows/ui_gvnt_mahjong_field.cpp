/*
 * Runs the window from its panels to the end of the last level. InitField builds the panels and
 * attaches the current level; once the window is open, and a tutorial or message is over,
 * ShowLevel lets the tiles appear. A finished level claims its reward, is congratulated and shows
 * what it gave, and then CreateNewLevel attaches the next one or opens the window anew. Tiles that
 * pay go another way: saves are held from their end until the field view reports that nothing is
 * owed. Handlers of the level are replaced with each level, the others stay until the window
 * closes.
 */
#include "events/mahjong/windows/ui_gvnt_mahjong_field.h"

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "common/l.h"
#include "core/text/format.h"
#include "events/families/decor_shop_event.h"
#include "events/fields/ui_gvnt_field_play_levels.h"
#include "events/mahjong/mahjong_field.h"
#include "events/mahjong/mahjong_level_sequence.h"
#include "events/mahjong/mahjong_level_sequence_manager.h"
#include "events/mahjong/windows/mahjong_field_view.h"
#include "events/mahjong/windows/ui_gvnt_mahjong_field_buy_hints.h"
#include "events/mahjong/windows/ui_gvnt_mahjong_tile_reward.h"
#include "events/mahjong/windows/ui_hints_panel.h"
#include "events/panels/bonus_panel.h"
#include "events/ui/gvnt_helper.h"
#include "progression/inventory/find_item.h"
#include "progression/inventory/item_lists.h"
#include "progression/record_names.h"
#include "records/analytics/live_event_events.h"
#include "records/progression/rewards.h"
#include "records/shop/shop.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "save/game_data.h"
#include "shop/stock_counter.h"
#include "tutorials/tutorial.h"
#include "ui/rewards/coins_flight_animation.h"
#include "ui/rewards/ui_flight_reward.h"
#include "ui/ui_extensions.h"
#include "ui/windows/failures.h"

namespace game {
namespace {

constexpr const char* CARD = "right_panel_anchor/card_anchor/card_anim/card01";

}  // namespace

// Both are defined here because the unique_ptr members need the full types, which the header only
// declares.
UIGvntMahjongField::UIGvntMahjongField() = default;
UIGvntMahjongField::~UIGvntMahjongField() = default;

// The order matters: the hints panel needs hint_shop, and AttachLevel needs turns_logic,
// ui_hints_panel and the field view.
void UIGvntMahjongField::InitField() {
  const auto& activity = dynamic_cast<const IActivityWithMahjongLevelSequence&>(*base_gvnt);
  mahjong_level_sequence = &CurrentLevelSequence();
  // It is static because hint_shop keeps pointing to it. With it hint_shop is never null after
  // this, even when the event has no such shop.
  static const ConfShopMahjongHint NO_HINTS;
  hint_shop = configs->Find<ConfShopMahjongHint>(activity.GetHintsShopId());
  if (!hint_shop) hint_shop = &NO_HINTS;
  turns_logic = std::make_unique<MahjongFieldTurnsLogic>(*inventory, std::uint32_t(shop->currency));
  // The event opened before a turn is committed after it, so the two handlers belong together. The
  // tag is read at the turn itself, so it is that of the level then attached.
  turns_logic->BeforeTurn.Add([this] {
    GameAnalytics::EventBegin(GameAnalytics::MakeMahjongFieldEvent<EventMahjongFieldMakeTurn>(mahjong_field->tag()));
  });
  turns_logic->AfterTurn.Add([] { GameAnalytics::EventCommit(); });
  InitSpecialOffers({.path = "right_panel_anchor/card_mini_anchor",
                     .button = "card_anim/card02",
                     .text = "card_anim/card02/image/txt",
                     .timer = "card_anim/card02/image/text_timer",
                     .is_for_levels = true});
  InitPodium();
  InitTurnsPanel();
  InitHintsPanel();
  Part("ui_safe_area02").Hide();
  // With no level left there is no field view and no mahjong_field, which is why other methods
  // test them for null. The panels above are there all the same.
  if (!mahjong_level_sequence->GetCurrentField()) return;
  const std::string center(CENTER);
  mahjong_field_view = &MahjongFieldView::Create(Part(center + "/field"), Part("pivot"), *base_gvnt);
  handlers.push_back(mahjong_field_view->OnEnterIdle.Subscribe([this] { ui_hints_panel->attention.Help(); }));
  handlers.push_back(mahjong_field_view->OnLeaveIdle.Subscribe([this] { ui_hints_panel->attention.Reset(); }));
  handlers.push_back(mahjong_field_view->OnPaid.Subscribe([this] { ReleaseSaves(); }));
  AttachLevel();
  // Only possible after AttachLevel, which sets mahjong_field.
  mahjong_field->SetTutorialMode(tutorial_mode);
  if (tutorial_mode) mahjong_field_view->OnTutorialStarted();
}

// Asks the event anew at each call, so the answer can differ from mahjong_level_sequence, which
// keeps what InitField found. An event without the interface makes the cast throw.
MahjongLevelSequence& UIGvntMahjongField::CurrentLevelSequence() const {
  const auto& activity = dynamic_cast<const IActivityWithMahjongLevelSequence&>(*base_gvnt);
  return hub->mahjong_level_sequences->GetLevelSequence(activity.GetCurrentLevelSequenceId());
}

// The podium shows until the event's progress is complete. After that the bonus panel takes over,
// but only while the sequence still has levels.
void UIGvntMahjongField::InitPodium() {
  const bool is_complete = progress->IsProgressCompleted();
  if (const Place podium = FindPart("podium_anchor/dummies_podium")) {
    podium.Show(!is_complete);
    if (!is_complete) InitDummiesPanel(podium);
    if (const Place button = podium.Find("plate_with_text_btn")) {
      button["image/text"].Write(L::T("Все наряды"));
      button.OnPress([this] { OpenNext([this] { base_gvnt->ui_actions.Shop(); }); });
    }
  }
  if (const Place panel = FindPart("shop_anchor")) {
    const bool has_bonus = is_complete && !mahjong_level_sequence->IsComplete();
    panel.Show(has_bonus);
    if (has_bonus) bonus_panel = std::make_unique<BonusPanel>(panel, *progress);
  }
}

void UIGvntMahjongField::InitTurnsPanel() {
  const std::string card(CARD);
  Part(card + "/receive_btn/image/text").Write(L::T("Получить /note get more"));
  Part(card + "/receive_btn").OnPress([this] { OpenTurnsDialog("UIGvntMahjongFieldGetTurns"); });
  auto& counter =
      UIExtensions::MakeStockCounter(*this, card + "/goals_moves/text_moves_counter", std::uint32_t(shop->currency));
  counter.string_format = "0";
  // The counter is wrapped as a flight target, which GetFlightTargetForM3Boosters hands out for
  // the shop's currency.
  ui_turns_panel = &RewardsFlightTargetStockCounter::Setup(Part(card + "/icon"), counter);
}

void UIGvntMahjongField::InitHintsPanel() {
  ui_hints_panel = std::make_unique<UIHintsPanel>(Part(CARD), *inventory, *hint_shop);
  handlers.push_back(ui_hints_panel->OnNotEnoughHints.Subscribe([this] { OnNotEnoughHints(); }));
  handlers.push_back(ui_hints_panel->BeforeUseHint.Subscribe([this] {
    GameAnalytics::EventBegin(GameAnalytics::MakeMahjongFieldEvent<EventMahjongFieldUseHint>(mahjong_field->tag()));
  }));
  // Using a hint also ends the idle time, and commits the event that BeforeUseHint began.
  handlers.push_back(ui_hints_panel->AfterUseHint.Subscribe([this] {
    mahjong_field_view->OnUseHint();
    GameAnalytics::EventCommit();
  }));
}

// Null for anything but hints and turns, so callers must test the result. It reads hint_shop, and
// so may not be called before InitField.
IRewardsFlightTarget* UIGvntMahjongField::GetFlightTargetForM3Boosters(std::uint32_t proto_id) {
  if (proto_id == hint_shop->currency) return ui_hints_panel->flight_target;
  return proto_id == std::uint32_t(shop->currency) ? ui_turns_panel : nullptr;
}

void UIGvntMahjongField::AfterFullOpen() {
  // When the tutorial starts, it calls ShowLevel itself at its end. Otherwise nothing else would
  // start the level, so it is played here.
  if (!TryRunSpecialShopTutorial()) Play(ShowLevel());
}

// Bonus levels are explained once.
bool UIGvntMahjongField::TryRunSpecialShopTutorial() {
  if (!mahjong_level_sequence->IsPeriodic() || G::self->tutorial->IsBusy() ||
      GvntExtensions::IsSpecialShopTutorialActive(*base_gvnt) ||
      GvntExtensions::IsSpecialShopTutorialComplete(*base_gvnt))
    return false;
  // The window may be gone when the tutorial ends; the Ref is then empty and nothing happens.
  const auto go_on = [window = Ref(this)] {
    if (window) window->Play(window->ShowLevel());
  };
  GvntExtensions::RunSpecialShopTutorial(*base_gvnt, go_on);
  UIGvntHelper::AnalyticsLogAction(*base_gvnt, "tutorial_bonus_shop_start");
  return true;
}

Task<void> UIGvntMahjongField::ShowLevel() {
  if (dummies_panel) dummies_panel->AfterFullOpen();
  const auto is_read = [this] { return !dummy_message_shown; };
  // The tiles wait until the message has been read. The flag is set by OnDummyMessage, so it is
  // tested after the panel has had its turn.
  co_await Until(is_read);
  if (mahjong_field_view) mahjong_field_view->AfterStart();
  CheckLevelSequenceComplete();
}

void UIGvntMahjongField::OnDummyMessage(bool is_shown) {
  dummy_message_shown = is_shown;
  if (mahjong_field_view) mahjong_field_view->EnableHelps(!is_shown);
}

void UIGvntMahjongField::EnableHelps(bool value) {
  if (mahjong_field_view) mahjong_field_view->EnableHelps(value);
}

// Levels

void UIGvntMahjongField::AttachLevel() {
  mahjong_field = mahjong_level_sequence->GetCurrentField();
  mahjong_field->SetTurnsLogic(turns_logic.get());
  // The handlers of the level before go first, so that it can't reach the window any more.
  level_handlers.clear();
  // Saves are held as soon as the pair is matched, not when the reward comes. OnPaid lets them go
  // again.
  level_handlers.push_back(mahjong_field->OnBonus.Subscribe([this](auto&, auto&, const auto&) { HoldSaves(); }));
  level_handlers.push_back(mahjong_field->OnBox.Subscribe([this](auto&, const auto&) { HoldSaves(); }));
  level_handlers.push_back(mahjong_field->OnNotEnoughTurns.Subscribe([this] { OnNotEnoughTurns(); }));
  level_handlers.push_back(mahjong_field->OnLevelComplete.Subscribe([this](bool reward) { OnLevelComplete(reward); }));
  level_handlers.push_back(mahjong_field->OnBonusReceived.Subscribe(
      [this](std::int32_t index) { OnTileReward("UIGvntMahjongBonusChip", index); }));
  level_handlers.push_back(mahjong_field->OnBoxReceived.Subscribe(
      [this](std::int32_t index) { OnTileReward("UIGvntMahjongBoxChip", index); }));
  mahjong_field_view->SetLevel(mahjong_field);
  ui_hints_panel->Attach(mahjong_field);
}

// The sequence has dealt it already. With the bonus levels the window looks different, and opens anew.
void UIGvntMahjongField::CreateNewLevel() {
  // Claiming the last reward can move the event on to another sequence. The panels were chosen for
  // the old one in InitField, so attaching a level here would not be enough.
  if (&CurrentLevelSequence() != mahjong_level_sequence) return OpenNext(Reopening());
  ui_hints_panel->Detach();
  // After the last level nothing is attached, and only the closing message is shown.
  if (!mahjong_level_sequence->IsComplete()) {
    AttachLevel();
    mahjong_field_view->AfterStart();
  }
  CheckLevelSequenceComplete();
}

void UIGvntMahjongField::CheckLevelSequenceComplete() {
  if (mahjong_level_sequence->IsComplete())
    UIExtensions::ShowInfoFText(Part(std::string(CENTER) + "/field"), L::T("Все уровни пройдены!!!"), false, 800, 320);
}

void UIGvntMahjongField::OnLevelComplete(bool has_level_reward) {
  // The reward is claimed before any animation, so it doesn't depend on the window staying open
  // until the end. A level without one passes an empty list, for which ShowReward shows nothing
  // and returns true.
  const Items reward = has_level_reward ? ClaimNextReward({}) : Items();
  Play(PlayLevelComplete(reward));
}

Task<void> UIGvntMahjongField::PlayLevelComplete(Items reward) {
  co_await mahjong_field_view->Congratulate();
  auto showing = ShowReward(std::move(reward));      // g++ 12 breaks the frame when this is written in the condition
  const bool goes_on = co_await std::move(showing);  // moved, it ends with this one
  if (goes_on) CreateNewLevel();
}

// False when the window closes for it: a dress and a box have windows of their own, after which this one opens again.
Task<bool> UIGvntMahjongField::ShowReward(Items reward) {
  // Clothes are looked for first, so a box that comes with them doesn't open its window here. A
  // dress counts only together with clothes.
  if (const auto* const clothes = FindItem<ProtoClothesItem>(reward, *configs)) {
    co_await ShowClothesItem(*clothes);
    if (FindItem<ProtoDressFestive>(reward, *configs)) {
      ShowDress(reward);
      co_return false;
    }
    // What has been claimed now counts as seen, since this window stays open and goes on with the
    // next level.
    progress->progress_last_seen = progress->rewards_claimed;
    co_await ShowConditionalReward();
    co_await Seconds{1.5f};
  } else if (const auto* const box = FindItem<ProtoBoosterBox>(reward, *configs)) {
    if (bonus_panel) co_await bonus_panel->UpdateProgressAnim();
    ShowBoosterBox(*box);
    co_return false;
  }
  co_return true;
}

// Tiles that pay. Between the tile's end and its reward nothing may be saved, or the game could end without it.

void UIGvntMahjongField::HoldSaves() {
  G::self->game_data->ForbidSaves();
  // Each hold is counted, as several can come before anything is paid. A bonus pair and a box make
  // 2, and ReleaseSaves then allows saves twice.
  ++saves_held;
}

// Some tiles may have no reward.
void UIGvntMahjongField::ReleaseSaves() {
  // Gives back exactly what was held, and does nothing when called again with the count at 0.
  for (; saves_held > 0; --saves_held) G::self->game_data->AllowSaves();
}

void UIGvntMahjongField::OnTileReward(const char* window, std::int32_t index) {
  const Items reward = GvntDecorShop::WithBoxesOpened(*configs, mahjong_level_sequence->GetTileReward(index));
  // The items are in the inventory before any window opens; the window only shows them. While
  // closing, Dispose still pays through here, and the reward is then added without being shown.
  ApplyBonuses(reward);
  if (!is_closing && !reward.empty()) Play(ShowTileReward(window, reward));
}

void UIGvntMahjongField::ApplyBonuses(const Items& reward) {
  for (const SettledItem& item : reward) {
    auto event = GameAnalytics::MakeEventGvnt<EventGvntMahjongBonusClaimed>(*base_gvnt);
    event.bonus_name = ShortAlias(configs->Find<ConfBase>(item.proto_id));
    // The amount is named only above one: three of an item end in " x3", a single one has the bare
    // alias.
    if (item.amount > 1) event.bonus_name += Format(" x{0}", {item.amount});
    GameAnalytics::EventBegin(event);
    inventory->Add(item);
    GameAnalytics::EventCommit();
    // Hints are reported a second time, with an event of their own that has the amount.
    if (item.proto_id != hint_shop->currency) continue;
    auto hints = GameAnalytics::MakeMahjongFieldEvent<EventMahjongFieldHintBonusClaimed>(mahjong_field->tag());
    hints.amount = std::uint32_t(item.amount);
    GameAnalytics::Event(hints);
  }
}

Task<void> UIGvntMahjongField::ShowTileReward(const char* window, Items reward) {
  // The inventory has the items already, so the counters must hear of the flight before the window
  // opens, or they could show the new amount too early.
  for (const ItemAmount& item : reward)
    if (IRewardsFlightTarget* const counter = GetFlightTargetForM3Boosters(item.proto_id))
      counter->OnRewardFlightStart(item);  // it shows them when they arrive
  // Input stays locked until the reward window has closed, so no pair can be taken behind it.
  mahjong_field_view->LockInput(true);
  const auto init = [reward](UIGvntMahjongTileReward& box) { box.rewards = reward; };
  const WindowClass& type = WindowClass::Named(window);
  co_await UI::OpenAsync<UIGvntMahjongTileReward>(type, {.init = init});
  while (UI::FindActiveWindow(type, UI::Any)) co_await NextFrame{};
  // The counters were told of a flight that will not come. Completing it by hand lets them show
  // the full amount.
  if (HasFailed(type))  // then nothing has flown
    for (const ItemAmount& item : reward)
      if (IRewardsFlightTarget* const counter = GetFlightTargetForM3Boosters(item.proto_id))
        counter->OnRewardFlightComplete(item);
  mahjong_field_view->LockInput(false);
  mahjong_field_view->UpdateField();
}

// Turns and hints

void UIGvntMahjongField::OnNotEnoughTurns() {
  OpenTurnsDialog("UIGvntMahjongFieldNotTurns");
}

void UIGvntMahjongField::OpenTurnsDialog(const char* window) {
  SendToLevels(Part(std::string(CARD) + "/receive_btn"), [this, window] {
    // It holds copies of the event and of the way back, not the window, so the dialog can use them
    // after this window has closed.
    const auto init = [event = base_gvnt, go_on = Reopening()](UIGvntFieldPlayLevels& dialog) {
      dialog.base_gvnt = event;
      dialog.on_exit = go_on;
    };
    UI::OpenAsync<UIGvntFieldPlayLevels>(WindowClass::Named(window), {.init = init}).Forget();
  });
}

void UIGvntMahjongField::OnNotEnoughHints() {
  // A running event can still bring turns, so it is enough by itself. Once it is over, there must
  // be a turn left.
  const auto can_take_a_pair = [window = Ref(this)] {  // now, or with what levels will bring
    return window && (!GvntExtensions::IsFinishedOrTimedOut(*window->base_gvnt) || window->turns_logic->CanMakeTurn());
  };
  // A hint is of no use without a turn to take the pair. If the event has ended and no turns are
  // left, the window for turns opens instead of the one that sells hints.
  if (!can_take_a_pair()) return OnNotEnoughTurns();
  const auto on_buy = [window = Ref(this)](const Items& purchases) {
    if (window) window->Play(window->AnimatePurchases(purchases));
  };
  UIGvntMahjongFieldBuyHints::Open({mahjong_field->tag(), hint_shop, can_take_a_pair, on_buy});
}

// AnimatePurchases shows what came from the bank on the way: coins fly to their counter, all else shows as rewards.
Task<void> UIGvntMahjongField::AnimatePurchases(Items purchases) {
  co_await Seconds{0.5f};
  const auto [coins, others] = SeparateBoosterItems(ExcludeDress(purchases, *configs));
  if (!others.empty()) {
    UIFlightReward::Show(others);
    co_await Seconds{0.3f};
  }
  // Without coins the counter is never brought up.
  if (coins <= 0) co_return;
  const Place area = Part("ui_safe_area02");
  SceneObject& plate = area["coins_counter_container_anime/coins_counter_container/coins_counter/plate"];
  AnimatedStockCounterLabel& money = UIExtensions::SetupDefaultMoneyCounter(*this, plate);
  // The coins are in the balance already, so the label starts lower by that amount. With 200
  // bought and 500 now owned it starts at 300 and counts up to 500.
  money.offset = -coins;
  money.RefreshValue();
  UIExtensions::SetActiveWithAnimation(area, true);
  co_await Seconds{0.3f};
  if (auto* const flight = plate.Get<CoinsFlightAnimation>()) flight->FireAndForget();
  co_await AnimatedStockCounterLabel::CountUp(&money, 0.4f);
  co_await Seconds{1};
  UIExtensions::SetActiveWithAnimation(area, false);
  // The area is hidden only after its closing animation has had time to play.
  co_await Seconds{0.3f};
  area.Hide();
}

void UIGvntMahjongField::OnClose() {
  // Set before Dispose, whose payments would otherwise open reward windows in a window that is
  // closing.
  is_closing = true;
  // The handlers must still be there: they add the rewards to the inventory and let the saves go.
  // Clearing them first would lose both.
  if (mahjong_field_view) mahjong_field_view->Dispose();  // pays what is owed
  level_handlers.clear();
  handlers.clear();
  if (mahjong_field) ui_hints_panel->Detach();
  // Comes after the payments, so that what Dispose has just paid is in the saved state.
  if (G::InGame()) G::self->SaveStateLocal();
  UIGvntFieldBase::OnClose();
}

void UIGvntMahjongField::OnRelease() {
  // The chips stay until now because the window can still be seen while it closes.
  if (mahjong_field_view) mahjong_field_view->GiveBackTiles();
  UIGvntFieldBase::OnRelease();
}

}  // namespace game
