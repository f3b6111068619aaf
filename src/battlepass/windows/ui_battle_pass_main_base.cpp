/*
 * Runs the main window of a season: it connects the header and the track, shows a claimed reward
 * in the way that suits its kind, and leads out to other windows and scenes. The track calls
 * Claim, which grants the item and then picks a flight, a window, a box, an offer or a scene.
 * Nearly all these ways end in GoOn or in reopening the window, so that the next reward gets its
 * turn. Two queues are ticked in Update: script for steps that must wait for each other,
 * anim_script for flights. Callbacks that may outlive the window hold a Ref to it or the pass.
 */
#include "battlepass/windows/ui_battle_pass_main_base.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "battlepass/battle_pass_analytics.h"
#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_hub.h"
#include "battlepass/decor/cutscene_item.h"
#include "battlepass/season_scenes.h"
#include "battlepass/track/ui_battle_pass_behaviour.h"
#include "battlepass/track/ui_battle_pass_rewards_behaviour.h"
#include "battlepass/windows/ui_battle_pass_booster_box.h"
#include "common/g.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "progression/inventory/inventory.h"
#include "records/match3/boosters.h"
#include "records/progression/rewards.h"
#include "records/progression/stock_enums.h"
#include "records/world/characters.h"
#include "script/nodes/flow_nodes.h"
#include "shop/offers.h"
#include "shop/shop_windows.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/windows/input_lock.h"
#include "world/idle/activities/limiter.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

constexpr float FLIGHT_DISTANCE = 1.6f;
constexpr float DRESS_SHOW_TIME = 3;

// The position goes in through the callback because Start hands it to the track. Without a value
// the track chooses its own place.
void Reopen(BattlePass& pass, std::optional<float> scroll_position) {
  pass.OpenMainUI([=](UIBattlePassMainBase& window) { window.init_scroll_position = scroll_position; });
}

// True from the moment a SceneHold is made until it is freed.
bool LeadsToScene(const BattlePass& pass) {
  return pass.GetProgress().block_ending_with_rewards;
}

// Boosters that the player may not know yet.
bool NeedShowUINewRewards(Configs& configs, std::uint32_t item) {
  return item == std::uint32_t(EnumStock::M3_BOOSTER_SUPER_RAINBOW) || configs.Find<M3ConfBoosterUp>(item);
}

void WaitAndPreview(std::function<bool()> wait_until, std::uint32_t cutscene_id, std::function<void()> on_complete) {
  G::self->idle_mode->WaitAndLoadPreviewCutscene(std::move(wait_until), cutscene_id, std::move(on_complete));
}

}  // namespace

// Other features wait with their windows while a scene of the season plays. They go on also when the scene is cut off,
// or its season is gone by then.
class UIBattlePassMainBase::SceneHold {
 public:
  // The id is kept instead of the pass, since the season may be gone when the hold ends. Set then
  // looks it up again and skips what it does not find.
  explicit SceneHold(const BattlePass& pass) : pass_id(pass.Info.id) { Set(true); }
  SceneHold(const SceneHold&) = delete;
  ~SceneHold() { Free(); }
  void Free() {
    // A second call does nothing. The destructor can therefore follow an explicit Free without
    // lifting a hold that somebody else has set since.
    if (std::exchange(is_held, false)) Set(false);
  }

 private:
  void Set(bool hold) const {
    UITmntHelper::hold_check_fullscreen_dialog = hold;
    // The first flag is cleared before this lookup, so tournaments are released even when the game
    // or the season no longer exists.
    const BattlePassHub* const hub = G::self ? G::self->battle_pass_hub.Get() : nullptr;
    const BattlePass* const pass = hub ? hub->FindAvailable(pass_id) : nullptr;
    if (pass) pass->GetProgress().block_ending_with_rewards = hold;
  }

  const std::uint32_t pass_id;
  bool is_held = true;
};

void UIBattlePassMainBase::Start() {
  if (!FindSeason()) return CloseSelf();
  // The flag serves for one opening. It is cleared here, so the next one has its podium again.
  anims->AnimationOpen = tutorial_mode ? StateOpenWithoutPodium : UIAppearAnimations::StateOpen;
  tutorial_mode = false;
  G::self->idle_mode->HoldSpecialOffers(true);
  // Waiting for the opening animation is the first entry in the queue. It has to be added before
  // the track and the header get the same script, or their claims would start while the window is
  // still moving.
  script.Add(MakeNode<SysScript::PerformCoroutineTask>([this] { return WaitOpen(); }, this));

  // Without tasks on display the player could not collect them here, so finished ones are claimed
  // at once. This comes before the track is filled, which then shows the medals they bring.
  if (!ShowsTasks()) BattlePassExtensions::ClaimCompleteTasks(*battle_pass);
  header = &NewComponentOnce<UIBattlePassBehaviour>();
  rewards = &NewComponentOnce<UIBattlePassRewardsBehaviour>();
  UIBattlePassRewardsBehaviour::Actions on_rewards;
  on_rewards.OpenInfoGoldenTicket = [this] { OpenInfoGoldenTicket(); };
  on_rewards.Claim = [this](BattlePassReward& reward, SceneObject* source) { Claim(reward, source); };
  on_rewards.SkipTime = [this](const ItemAmount& reward) { OpenSkipTimeWithReward(reward); };
  // This copies SkipTime, so it must come after that action is set. Without it a tap on a waiting
  // card does nothing apart from its clock.
  if (ShowsWhatTicketBrings()) on_rewards.WaitingCard = on_rewards.SkipTime;
  on_rewards.Preview = [this](const BattlePassReward& reward) { OnPreview(reward); };
  on_rewards.Replay = [this](const BattlePassReward& reward) { OnReplay(reward); };
  rewards->Init(*battle_pass, script, std::move(on_rewards), init_scroll_position);
  // The header comes after the track, because it needs the super box that the track has made in
  // Init.
  header->Init(*battle_pass, script,
               {.Close = [this] { CloseSelf(); },
                .Info = [this] { battle_pass->OpenGuideGeneralUI(); },
                .EarnMedalsInfo = [this] { battle_pass->OpenGuideEarnMedalsUI(); },
                .OpenInfoGoldenTicket = [this] { OpenInfoGoldenTicket(); },
                .OnNewRewards = [this] { rewards->CheckNewRewardsAfterOpen(); },
                .OnTicket = [this] { OnTicket(); }},
               rewards->GetSuperBox(), ShowsWhatTicketBrings());
  FillMore();
}

void UIBattlePassMainBase::OnTicket() {
  rewards->OpenGoldenRow();
}

void UIBattlePassMainBase::Update() {
  script.Tick();
  anim_script.Tick();
}

// Steps that the player doesn't wait for open, too. Else the window would come back for them by itself.
void UIBattlePassMainBase::OnClose() {
  // The header is missing when Start found no season, and then battle_pass may be missing too.
  // That is why the header is tested first.
  if (header && !battle_pass->IsFinishedOrTimedOut()) header->UnlockReached();
  // Offers stay held back when the window closes in favour of a scene, or one of them could open
  // over it.
  if (!battle_pass || !LeadsToScene(*battle_pass)) G::self->idle_mode->HoldSpecialOffers(false);
  UIWindowBase::OnClose();
}

bool UIBattlePassMainBase::OnAndroidBack() {
  CloseSelf();
  return true;
}

Task<void> UIBattlePassMainBase::WaitOpen() {
  // The coroutine holds a Ref to the helper and not the window. If the helper is destroyed midway,
  // the wait simply ends.
  const Ref playing = anims->helper;
  const auto has_opened = [playing] { return !playing || !playing->IsPlayingAnything(); };
  co_await Until{has_opened};
}

// Scrolling along the track

void UIBattlePassMainBase::ScrollToDecor(std::uint32_t index, float time) {
  // The index counts decors, not steps. With decors at steps 1 and 3, index 1 drops to 0 at step 1
  // and matches at step 3, so the track scrolls to 3. An index past the last decor scrolls
  // nowhere.
  for (const BattlePassReward& reward : battle_pass->GetProgress().rewards.vip_rewards) {
    if (!battle_pass->GetHub().configs.Find<ProtoBattlePassCutsceneItem>(reward.shown_item().proto_id)) continue;
    if (index-- == 0) return rewards->ScrollTo(std::size_t(reward.index), time);
  }
}

void UIBattlePassMainBase::ScrollToReward(std::uint32_t index, float time) {
  const std::size_t count = battle_pass->GetProgress().rewards.vip_rewards.size();
  // An index that is too large is cut to the last step: 50 in a track of 30 becomes 29. The test
  // for zero is needed because count - 1 would wrap around.
  if (count > 0) rewards->ScrollTo(std::min<std::size_t>(index, count - 1), time);
}

void UIBattlePassMainBase::ScrollToBegin() {
  rewards->ScrollTo(0, SCROLL_TIME);
}

void UIBattlePassMainBase::ScrollToEnd() {
  rewards->ScrollTo(rewards->GetColumns().size() - 1, SCROLL_TIME);
}

void UIBattlePassMainBase::ScrollToEndUnlock() {
  // The regular row decides where the locked part begins. When nothing in it is locked, the end of
  // the track is the answer.
  const auto& regular = battle_pass->GetProgress().rewards.regular_rewards;
  const auto first_locked = std::ranges::find_if(regular, &BattlePassReward::IsLocked);
  if (first_locked == regular.end()) return ScrollToEnd();
  rewards->ScrollTo(std::size_t(first_locked->index), SCROLL_TIME);
}

void UIBattlePassMainBase::ScrollActivate(bool state) {
  rewards->GetScroll().horizontal = state;
}

void UIBattlePassMainBase::ShowPodium() {
  auto& animator = EnsureComponent<Animator>();
  // A window that opened with its podium is in another state and ignores the call.
  if (animator.IsIn(StateOpenedWithoutPodium)) animator.SetTrigger(StateOpenPodium);
}

// Rewards that have been claimed

void UIBattlePassMainBase::Claim(BattlePassReward& reward, SceneObject* source) {
  Configs& configs = battle_pass->GetHub().configs;
  // The item is granted before anything is shown, so a show that is cut short costs the player
  // nothing. The item is what the step names, given is what came out of it, which matters for a
  // box.
  const auto [item, given] = battle_pass->Claim(reward);
  // All columns are refreshed, not just the one of this reward, before any of the shows below can
  // cover or close the window.
  for (UIBattlePassRewardCardsBase* const column : rewards->GetColumns()) column->ShowWhatIsLeft();
  if (const auto* decor = configs.Find<ProtoBattlePassCutsceneItem>(item.proto_id)) return ShowDecor(*decor, item);
  if (const auto* box = configs.Find<ProtoBoosterBox>(item.proto_id)) return ShowBoosterBox(*box, given);
  if (configs.Find<ProtoDress>(item.proto_id)) return ShowDress(item);
  if (const auto* offer = configs.Find<ProtoSpecialOfferItem>(item.proto_id)) {
    StartRoutine(ShowOffer(*offer));
    return;
  }
  const bool has_window = item.proto_id == std::uint32_t(EnumStock::COLLECTION_CARD) ||
                          configs.Find<ProtoBattlePassPlayerAvatar>(item.proto_id);
  // A flight needs a card to start from and an item that the player knows. Cards of a collection,
  // avatars and new boosters get a window even when there is a source.
  if (source && !has_window && !NeedShowUINewRewards(configs, item.proto_id)) return Fly(*source);
  using Texts = UIBattlePassRewardBase;
  // The first step, with index 0, has its own line below the reward, unless the item is a
  // collection card or an avatar.
  const char* reason = reward.index == 0 && !has_window ? Texts::FIRST_REWARD_BOTTOM_TEXT : Texts::DEFAULT_BOTTOM_TEXT;
  battle_pass->OpenRewardUI(item, Texts::DEFAULT_TITLE_TEXT, reason, GoOn());
}

UIBattlePassMainBase::Action UIBattlePassMainBase::GoOn() {
  // The queue of shows continues through this call. If the window has been closed meanwhile, the
  // call does nothing.
  return [window = Ref(this)] {
    if (window) window->header->CheckNewRewards();
  };
}

void UIBattlePassMainBase::ShowDecor(const ProtoBattlePassCutsceneItem& decor, const ItemAmount& item) {
  // The hold begins before the reward's window opens, so that no other feature slips in between
  // that window and the scene. It is shared because it passes through copyable callbacks and a
  // coroutine until the scene is over.
  const auto hold = std::make_shared<SceneHold>(*battle_pass);
  battle_pass->OpenRewardUI(item, UIBattlePassRewardBase::DEFAULT_TITLE_TEXT,
                            UIBattlePassRewardBase::DEFAULT_BOTTOM_TEXT, [window = Ref(this), hold, &decor] {
                              if (window)
                                window->StartRoutine(window->PlayDecorScene(decor, hold));
                              else
                                hold->Free();
                            });
}

Task<void> UIBattlePassMainBase::PlayDecorScene(const ProtoBattlePassCutsceneItem& decor,
                                                std::shared_ptr<SceneHold> hold) {
  {  // another reward may have brought a window that still waits
    // Input is locked for this tenth of a second, so that the player can't leave before the check
    // for other windows.
    const InputLock lock;
    co_await Seconds{0.1f};
  }
  const auto is_top = [this] { return UI::IsTop(*this); };
  // Closing the main window under another one would start the scene beneath it, so the scene waits
  // its turn.
  co_await Until{is_top};
  const Place effect = FindPart("podium_anchor/podium/rire_show_new_dress_vfx");
  if (decor.dress != 0 && effect) {
    const InputLock lock;
    effect->SetActive(true);
    co_await Seconds{DRESS_SHOW_TIME};
    // The layout may have been destroyed during the three seconds, so the part is tested again.
    if (effect) effect->SetActive(false);
  }
  // No scroll position is handed on: after a new decor the window comes back where the track
  // itself chooses, unlike after a preview or a replay.
  LeaveForScene(WaitAndLoadBattlePassCutscene, decor.cutscene_id, {}, {}, std::move(hold));
}

// The offer runs already. Its window waits until the store has had its say.
Task<void> UIBattlePassMainBase::ShowOffer(const ProtoSpecialOfferItem& item) {
  co_await Seconds{0.1f};
  co_await Until{[] { return !PurchaseIsShown(); }};
  const std::uint32_t offer_id = Configs::ID(item.offer_alias);
  battle_pass->ShowConditionalRewardIfNecessary([offer_id, then = GoOn()] {
    // The offer is looked up when the callback runs and not before, since it can have ended while
    // another reward was shown. The track then goes on at once.
    SpecialOffer* const offer = G::self->special_offers->OfferByProtoId(offer_id);
    if (!offer) return then();
    G::self->uis_showing_limiter->IncIfNotMax();  // or the house would show it again at once
    offer->ShowOfferWindow(then);
  });
}

void UIBattlePassMainBase::ShowBoosterBox(const ProtoBoosterBox& box, const SettledItems& contents) {
  // The window is hidden and not closed, so its queue and scroll position survive the box.
  anims->HideUI();
  const auto come_back = [window = Ref(this)] {
    if (!window) return;
    window->anims->ScheduleOpenAnim();
    // The order matters: the animation is scheduled, the queue waits for it, and then the next
    // reward is looked for. Adding GoOn first would let a claim begin on a window that is still
    // opening.
    window->script.Add(
        MakeNode<SysScript::PerformCoroutineTask>([window] { return window->WaitOpen(); }, window.Get()));
    window->script.Add(MakeNode<SysScript::DelegateExecOnce>(window->GoOn()));
  };
  // The record counts its boxes from 1 and the window from 0, so icon 1 becomes index 0.
  UIBattlePassBoosterBox::Show(*battle_pass->GetProto(), int(box.icon) - 1, contents, nullptr,
                               [&pass = *battle_pass, come_back] { pass.ShowConditionalRewardIfNecessary(come_back); });
}

void UIBattlePassMainBase::ShowDress(const ItemAmount& dress) {
  BattlePass& pass = *battle_pass;
  // Leave is evaluated as an argument, so the main window is already told to close when the
  // reward's window is requested. Its result brings the track back at the same position.
  pass.OpenRewardUI(dress, UIBattlePassRewardBase::DEFAULT_TITLE_TEXT, UIBattlePassRewardBase::DEFAULT_BOTTOM_TEXT,
                    Leave());
}

void UIBattlePassMainBase::Fly(SceneObject& source) {
  using namespace SysScript;
  // A copy flies, because the card itself belongs to its column, which has already been refreshed
  // by Claim.
  const Ref copy = &CloneTpl(source);
  copy->SetActive(true);
  // The flight runs in anim_script, so it does not hold up what stands in the main queue. The next
  // check starts when it has landed and a conditional reward, if one is due, has been shown.
  anim_script.Add(Script::Seq(UIRewardUtils::BuildRewardsFlightToAlphaScript({copy.Get()}, 0, 0, FLIGHT_DISTANCE),
                              MakeNode<DelegateExecOnce>([copy, &pass = *battle_pass, then = GoOn()] {
                                if (copy) copy->Destroy();
                                pass.ShowConditionalRewardIfNecessary(then);
                              })));
}

// Ways out of the window

UIBattlePassMainBase::Action UIBattlePassMainBase::Leave() {
  BattlePass& pass = *battle_pass;
  // The position is read before the window is told to close. Note that calling Leave closes the
  // window at once and just the way back is returned, so callers make their checks first.
  const float position = rewards->GetScroll().HorizontalPosition();
  pass.CloseMainUI();
  return [&pass, position] {
    if (!pass.GoToEnding()) Reopen(pass, position);
  };
}

void UIBattlePassMainBase::OpenInfoGoldenTicket() {
  BattlePass& pass = *battle_pass;
  if (pass.GoToEnding() || !BattlePassExtensions::ExplainsTicket(pass)) return;
  ReportBattlePassAction(pass, "open_vip_ticket_from_main");
  pass.OpenGoldenTicketInfoUI({.on_close = Leave()});
}

void UIBattlePassMainBase::OpenSkipTimeWithReward(const ItemAmount& reward) {
  BattlePass& pass = *battle_pass;
  if (pass.GoToEnding() || !BattlePassExtensions::SellsTicket(pass)) return;
  // A season without a window for skipping the wait falls back to the general window of the
  // ticket.
  if (pass.GetProto()->golden_ticket_skip_time.ui_class.empty()) return OpenInfoGoldenTicket();
  pass.OpenGoldenTicketSkipTimeUI(Leave(), reward);
}

void UIBattlePassMainBase::LeaveForScene(Scene scene, std::uint32_t cutscene_id, std::optional<float> scroll_position,
                                         Action after, std::shared_ptr<SceneHold> hold) {
  BattlePass& pass = *battle_pass;
  // The scene waits until this window has faded: it takes away whatever is still open.
  const auto close = [&pass, window = Ref(this)] {
    if (window) pass.CloseMainUI();
    return !window;
  };
  // What was changed for the scene is put back first, then the window is requested, and the hold
  // is freed last, so that no other window takes the place in between. If the scene drops this
  // callback, the destructor of the hold frees it.
  const auto come_back = [&pass, scroll_position, after, hold] {
    if (after) after();
    Reopen(pass, scroll_position);
    hold->Free();
  };
  scene(close, cutscene_id, [come_back] {
    G::self->idle_mode->OpenHudAfterDelay(come_back);
    G::self->SaveStateAsync().Forget();
  });
}

void UIBattlePassMainBase::OnPreview(const BattlePassReward& reward) {
  // The hold is a flag and not a count. A second scene begun during the first would be released as
  // soon as one of the two ended, so the tap is ignored.
  if (LeadsToScene(*battle_pass)) return;
  const auto& decor = battle_pass->GetHub().configs.Get<ProtoBattlePassCutsceneItem>(reward.shown_item().proto_id);
  LeaveForScene(WaitAndPreview, decor.preview_cutscene_id, rewards->GetScroll().HorizontalPosition(), {},
                std::make_shared<SceneHold>(*battle_pass));
}

void UIBattlePassMainBase::OnReplay(const BattlePassReward& reward) {
  if (LeadsToScene(*battle_pass)) return;
  const auto& decor = battle_pass->GetHub().configs.Get<ProtoBattlePassCutsceneItem>(reward.shown_item().proto_id);
  // The decors of this reward are hidden right here, when the capture is made, so that the scene
  // can build them up again. The list of what was hidden travels with the callback, and the same
  // ones are shown before the window returns.
  const auto put_back = [hidden = CutsceneItem::HideDecors(reward, battle_pass->GetProgress())] {
    CutsceneItem::ShowDecors(hidden);
  };
  LeaveForScene(WaitAndPreview, decor.cutscene_id, rewards->GetScroll().HorizontalPosition(), put_back,
                std::make_shared<SceneHold>(*battle_pass));
}

}  // namespace game
