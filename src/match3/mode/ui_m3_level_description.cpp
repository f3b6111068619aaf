/*
 * Runs the window before a level. Open chooses the variant and hands over the session and
 * callbacks, then Init builds a paused board from the session, because the board is what knows the
 * summed goals and the booster amounts. Start fills the window from that board, and Update keeps
 * the booster panel in step with it. The player's answer is kept in level_decision: playing stores
 * the chosen boosters in the session and calls OnPlay at once, while a refusal is reported when
 * the window closes. OnRelease takes the panel down before the board it points into.
 */
#include "match3/mode/ui_m3_level_description.h"

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "common/l.h"
#include "core/format.h"
#include "engine/canvas.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/session/game_session.h"
#include "match3/session/m3_assistant.h"
#include "match3/session/m3_conf_repo.h"
#include "match3/session/player_boosters.h"
#include "match3/session/temporary_boosters.h"
#include "match3/sim/boosters.h"
#include "match3/sim/creator.h"
#include "match3/sim/script_hooks.h"
#include "progression/infinity_stock.h"
#include "progression/inventory.h"
#include "progression/limits.h"
#include "script/conditions.h"
#include "ui/ui.h"
#include "ui/ui_appear_animations.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

// Added to the window's own canvas order to lift the lost life above it.
constexpr int SORTING_ORDER_HEART = 20;
constexpr float INPUT_BLOCK = 0.6f;  // seconds

const WindowClass& Variant(const M3GameSession& game) {
  // Asked before the difficulty, so a hard bonus level still gets the bonus window.
  if (game.IsBonusLevel()) return WindowClass::Of<UIM3LevelDescriptionBonus>();
  switch (game.GetDifficulty()) {
    case M3LevelOfDifficulty::VeryHard: return WindowClass::Of<UIM3LevelDescriptionVeryHard>();
    case M3LevelOfDifficulty::Hard: return WindowClass::Of<UIM3LevelDescriptionHard>();
    default: return WindowClass::Of<UIM3LevelDescriptionNormal>();
  }
}

// The preview never runs: its rules have nothing to do.
class NoScripts final : public M3IScriptHooks {
 public:
  void OnEvent(const ConfVEXA&, M3Sim&) override {}
  void OnFieldChange(const ConfVEXA&, M3Sim&) override {}
  void OnBomb(const ConfVEXA&, M3Sim&, const M3Action&) override {}
  void OnDamage(const ConfVEXA&, M3Sim&, const M3Action&, M3DamageType) override {}
  // The one hook that answers yes: damage is not vetoed, while the other two questions are
  // answered with no.
  bool CanDamage(const ConfVEXA&, M3Sim&, const M3Action&, M3DamageType) override { return true; }
  void OnGoalEvent(const ConfVEXA&, M3Sim&, M3GoalAnimType, std::uint32_t, M3Pos, M3ICellObject*) override {}
  bool PortalSink(const ConfVEXA&, M3Sim&, M3Portal&, M3Chip&) override { return false; }
  bool UseBooster(const ConfVEXA&, M3Sim&, M3Pos, M3Pos) override { return false; }
};

}  // namespace

UIM3LevelDescription::UIM3LevelDescription() = default;
// Out of the header because the members held by unique_ptr are of types that are only declared
// there.
UIM3LevelDescription::~UIM3LevelDescription() = default;

void UIM3LevelDescription::Open(M3GameSession* game, Callback OnPlay, Callback OnRejectPlay, bool from_prev_level) {
  if (!game) {
    if (OnRejectPlay) OnRejectPlay();
    return;
  }
  // Captures by value, since the window is created later and the callbacks must outlast this call.
  const auto init = [=](UIWindowBase& base) {
    auto& window = dynamic_cast<UIM3LevelDescription&>(base);
    window.game = game;
    window.OnPlay = OnPlay;
    window.OnRejectPlay = OnRejectPlay;
    window.from_prev_level = from_prev_level;
    // Comes last, as Init reads the session through the game field set above.
    window.Init();
  };
  UI::OpenAsync(Variant(*game), init, {}, {}, "", true).Forget();
}

void UIM3LevelDescription::Init() {
  const G& g = *G::self;
  // A session that is already finished means the player comes back after an attempt. The title
  // button, the lost life and the character depend on this.
  has_failed_level = game->phase == M3GameSession::Phase::Finished;
  level_sequence = game->GetLevelSequence();
  configs = std::make_unique<M3ConfRepo>(*g.conf);

  M3LevelStart start;
  start.selected_start_boosters = std::make_shared<std::vector<std::uint32_t>>();
  start.bonuses = game->boosters.bonuses;
  // The assistant is built from the current attempt and a factor for missed days, which is 1 when
  // the session has no assistant.
  start.assistant = M3Creator::CreateAssistant(g.conf->Get<M3ConfRules>("@m3/rules"), *game->level,
                                               level_sequence->current_level_attempt,
                                               game->m3_assistant ? game->m3_assistant->GetFactorByMissedDays() : 1);
  // Joins the player's stock, lent boosters and endless ones into one inventory, so that the
  // preview counts what the player really has.
  start.inventory = std::make_shared<M3BoostersInventory>(
      M3BoostersInventory::Player{*g.player_inventory, *g.temporary_boosters, g.infinity_stock.Get(), *g.m3_levels, *configs,
                                  [](const ConfVEXA& script) { return GetVEXAValue(script); }});
  // Kept as a member and declared before m3, because the board is given a reference to it and must
  // be destroyed first.
  board_scripts = std::make_unique<NoScripts>();
  m3 = M3Creator::CreateM3(game->rseed, *configs, *game->level, *board_scripts, start);
  // The board serves as a source of goals and boosters, not for play.
  m3->Pause();
  // Set before Start lets the panel ask for burning amounts.
  m3->boosters->set_can_use_burning_boosters(level_sequence->CanUseBurningBoosters());

  GetChild<Label>("pivot/title/text").text = Format(L::T("Уровень {0}"), {game->level_number});
  goals = std::make_unique<UIHorizontalGoals>(GetChild("pivot/goals_horizontal_panel"), *configs);
  boosters_panel = std::make_unique<UIHorizontalBoosters>(GetChild("pivot/boosters_horizontal_panel"));
  ShowLostLife();
}

void UIM3LevelDescription::ShowLostLife() {
  // Shown on a repeated try whose life cost is above 0; a first try or a free one shows nothing.
  const bool lost = has_failed_level && game->lives_cost.amount > 0;
  GetChild("pivot/cloud_vfx/cloud_anim_vfx").SetActive(lost);
  SceneObject& bubble = GetChild("pivot/cloud_bubble_anchor");
  bubble.SetActive(lost);
  if (!lost) return;
  const auto* window_canvas = Owner().Get<Canvas>();
  auto* canvas = game::GetChild(bubble, "cloud_bubble_anim").Get<Canvas>();
  if (!window_canvas || !canvas) return;
  canvas->sorting_layer = window_canvas->sorting_layer;
  // A window of order 100 puts the bubble at 120, on the same sorting layer.
  canvas->order = window_canvas->order + SORTING_ORDER_HEART;
}

void UIM3LevelDescription::Start() {
  // The lines below need the helper, so the window closes itself when there is none.
  if (!anims || !anims->helper) return CloseSelf();
  anims->helper->INPUT_BLOCK_TIMEOUT_SEC = INPUT_BLOCK;
  goals->Init(m3->goals.summed_goals);  // stub: a win streak shows its progress in their place
  ChildText("pivot/text_select_boosters", L::T("Выберите бустеры:"));
  ChildText("pivot/green_btn_anchor/green_btn/image/text", has_failed_level ? L::T("Повторить") : L::T("Играть"));
  MakeButton("pivot/close_btn", [this] { Close(); });
  MakeButton("pivot/green_btn_anchor/green_btn", [this] { OnStartLevel(); });
  SetupCharacterImage();
  boosters_panel->ShowBoosters(*game, *m3->boosters, G::self->infinity_stock.Get());
  SetupWidgets();
  // The variant's hook runs when goals, buttons and boosters are already in place.
  OnInit();
}

void UIM3LevelDescription::SetupCharacterImage() {
  GetChild("character_icon").SetActive(has_failed_level);
  UIExtensions::SetAvatar(GetChild("texture_render/pivot"), GetAvatarSpec());
}

void UIM3LevelDescription::Update() {
  // OnRelease clears m3, so a late frame ends here.
  if (!m3) return;
  boosters_panel->Tick();
  UpdateBoosterPanel();
}

void UIM3LevelDescription::UpdateBoosterPanel() {
  // The board's boosters are refreshed first, so the slots draw this frame's amounts.
  if (m3) m3->boosters->Update();
  if (boosters_panel) boosters_panel->Update();
}

void UIM3LevelDescription::ActivateBooster(const M3Booster& booster) {
  boosters_panel->Activate(booster);
  // Activate only marks the slot; this redraws it without waiting for the next frame.
  UpdateBoosterPanel();
}

void UIM3LevelDescription::ActivateRainbow() {
  const M3Booster rainbow = m3->boosters->Find(M3BoosterType::Rainbow);
  // Does nothing on a board that has no rainbow.
  if (!rainbow.is_none()) ActivateBooster(rainbow);
}

void UIM3LevelDescription::ActivateAllBoosters() {
  boosters_panel->ActivateAll();
  UpdateBoosterPanel();
}

void UIM3LevelDescription::OnStartLevel() {
  // A second press, or a press after a refusal, is ignored, so the boosters and the outlay are
  // recorded once.
  if (level_decision != LevelDecision::Unknown) return;
  // The session takes the selected boosters, free ones included, but the outlay counts those paid
  // from stock. Both are stored before OnPlay, so the callback finds them there.
  game->SelectBoosters(boosters_panel->GetSelectedItems());
  game->AddOutlay(boosters_panel->GetSelectedSimpleItems(), *configs);
  auto event = GameAnalytics::MakeEvent<EventM3LevelStartFrom>();
  event.from_prev_level = from_prev_level;
  GameAnalytics::Event(event);
  if (OnPlay) OnPlay();
  level_decision = LevelDecision::WillPlay;
  CloseSelf();
}

void UIM3LevelDescription::Close() {
  if (level_decision != LevelDecision::Unknown) return;
  // Lent boosters are given up by backing out this way. Dismiss on its own leaves them alone.
  m3->boosters->RemoveTemporaryBoosters();  // stub: the bubble that warns of their loss
  Dismiss();
}

void UIM3LevelDescription::Dismiss() {
  level_decision = LevelDecision::Rejected;
  CloseSelf();
}

bool UIM3LevelDescription::OnAndroidBack() {
  Close();
  return true;
}

void UIM3LevelDescription::OnClose() {
  UIWindowBase::OnClose();
  // Playing was already reported by OnStartLevel, so only a refusal is passed on here.
  if (level_decision == LevelDecision::Rejected && OnRejectPlay) OnRejectPlay();
}

void UIM3LevelDescription::OnRelease() {
  // The slots hold a raw pointer to the board's boosters and must let go before the board is
  // destroyed.
  if (boosters_panel) boosters_panel->Clean();
  if (goals) goals->Clean();
  if (m3) m3->Destroy();
  m3 = nullptr;
  UIWindowBase::OnRelease();
}

}  // namespace game
