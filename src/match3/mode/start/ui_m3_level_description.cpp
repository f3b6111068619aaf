#include "match3/mode/start/ui_m3_level_description.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "common/l.h"
#include "core/log.h"
#include "core/text/format.h"
#include "engine/canvas/canvas.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/mode/start/ui_booster_offer.h"
#include "match3/mode/start/ui_m3_level_description_variants.h"
#include "match3/nodes/vexa_hooks.h"
#include "match3/session/game_session.h"
#include "match3/session/m3_assistant.h"
#include "match3/session/m3_conf_repo.h"
#include "match3/session/player_boosters.h"
#include "match3/sim/rules/boosters.h"
#include "match3/sim/setup/creator.h"
#include "match3/sim/setup/script_hooks.h"
#include "minievents/horoscope/mesa_horoscope.h"
#include "minievents/mesa_extensions.h"
#include "progression/inventory/infinity_stock.h"
#include "progression/inventory/limits.h"
#include "records/match3/rules.h"
#include "records/progression/rewards.h"
#include "records/shared/player_avatars.h"
#include "records/shop/ads.h"
#include "save/settings_of.h"
#include "script/modules/environment.h"
#include "shop/offers.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/item_pictures.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/windows/ui_render_order.h"
#include "world/characters/avatars/avatars.h"

namespace game {
namespace {

constexpr float INPUT_BLOCK_TIMEOUT = 0.6f;  // seconds

const WindowClass& HoroscopeVariant() {
  const auto* horoscope = G::self->mesa_manager->Get<MesaHoroscope>();
  const bool is_disposable = horoscope && horoscope->m3_gameplay && horoscope->m3_gameplay->IsLevelDisposable();
  return is_disposable ? WindowClass::Of<UIM3LevelDescriptionHoroscopeDisposable>()
                       : WindowClass::Of<UIM3LevelDescriptionHoroscopeCommon>();
}

const WindowClass& Variant(const M3GameSession& game) {
  if (game.IsBonusLevel()) return WindowClass::Of<UIM3LevelDescriptionBonus>();
  if (MesaExtensions::IsFosterKidSession(game)) return WindowClass::Of<UIM3LevelDescriptionFosterKid>();
  if (MesaExtensions::IsNestlingSession(game)) return WindowClass::Of<UIM3LevelDescriptionNestling>();
  if (MesaExtensions::IsHoroscopeSession(game)) return HoroscopeVariant();
  switch (game.GetDifficulty()) {
    case M3LevelOfDifficulty::VeryHard: return WindowClass::Of<UIM3LevelDescriptionVeryHard>();
    case M3LevelOfDifficulty::Hard: return WindowClass::Of<UIM3LevelDescriptionHard>();
    default: return WindowClass::Of<UIM3LevelDescriptionNormal>();
  }
}

// A canvas below another one forgets its own place when it is switched on.
class OverrideCanvasSortingOnStart final : public Component {
 public:
  void Start() override {
    if (auto* canvas = Owner().Get<Canvas>()) canvas->override_sorting = true;
  }
};

}  // namespace

UIM3LevelDescription::UIM3LevelDescription() = default;
UIM3LevelDescription::~UIM3LevelDescription() = default;

void UIM3LevelDescription::Open(M3GameSession* game, Callback OnPlay, Callback OnRejectPlay, bool from_prev_level) {
  if (!game) {
    if (OnRejectPlay) OnRejectPlay();
    return;
  }
  const auto init = [=](UIWindowBase& base) {
    auto& window = dynamic_cast<UIM3LevelDescription&>(base);
    window.game = game;
    window.OnPlay = OnPlay;
    window.OnRejectPlay = OnRejectPlay;
    window.from_prev_level = from_prev_level;
    try {
      window.Init();
    } catch (const std::exception& error) {  // the player stays where they were
      Log::Error("The level can't be shown: " + std::string(error.what()));
      window.level_decision = LevelDecision::Rejected;
      window.CloseSelfImmediately();
    }
  };
  UI::OpenAsync(Variant(*game), {.init = init}).Forget();
}

void UIM3LevelDescription::UITitleLevel::Init() {
  title_tf->text = Format(L::T("Уровень {0}"), {number});
}

void UIM3LevelDescription::UITitleLevel::Clean() {
  if (title_tf) title_tf->text.clear();
}

void UIM3LevelDescription::Init() {
  has_failed_level = game->phase == M3GameSession::Phase::Finished;
  level_sequence = game->GetLevelSequence();
  configs = std::make_unique<M3ConfRepo>(*G::self->conf);
  CreatePreview();
  title = std::make_unique<UITitleLevel>(Part("pivot/title"), game->level_number);
  title->Init();
  goals = std::make_unique<UIHorizontalGoals>(Part("pivot/goals_horizontal_panel"), *configs);
  goals_beside_streak = std::make_unique<UIHorizontalGoals>(Part("pivot/goals_horizontal_panel_sheep/goals"), *configs);
  boosters_panel =
      std::make_unique<UIHorizontalBoosters>(Part("pivot/boosters_horizontal_panel"), *configs, game->IsBonusLevel());
  ShowLostLife();
  if (level_sequence->CanBeUsedInGvnt())
    SideActivities::Show("live events", [this] {
      GvntBase* event = FindCollectingEvent();
      if (event) ShowGvntOffer(*event);
      ShowGvntCurrency(event);
    });
  ShowOtherOffer();
  SetupChampionsFrame();
}

void UIM3LevelDescription::CreatePreview() {
  M3LevelStart start;
  start.selected_start_boosters = std::make_shared<std::vector<std::uint32_t>>();
  start.bonuses = game->boosters.bonuses;
  start.assistant = M3Creator::CreateAssistant(G::self->conf->Get<M3ConfRules>("@m3/rules"), *game->level,
                                               level_sequence->GetCurrentLevelAttempt(),
                                               game->m3_assistant ? game->m3_assistant->GetFactorByMissedDays() : 1);
  start.inventory = MakePlayerBoosters(*configs);
  tutorial = M3Tutorial(level_sequence);
  start.tutorial = &tutorial;
  board_scripts = std::make_unique<M3VexaHooks>(ScriptEnvironment::Interpreter(), ObjectRef());
  m3 = M3Creator::CreateM3(game->rseed, *configs, *game->level, *board_scripts, start);
  m3->Pause();
  m3->boosters->set_can_use_burning_boosters(level_sequence->CanUseBurningBoosters());
}

// ShowLostLife draws a heart in front of a cloud. Some mini-events have lives of another kind.
void UIM3LevelDescription::ShowLostLife() {
  const ItemAmount& cost = game->lives_cost;
  const bool lost = has_failed_level && cost.amount > 0 && cost.proto_id == std::uint32_t(EnumStock::M3_LIFE);
  const Place cloud = Part("pivot/cloud_vfx/cloud_anim_vfx"), anchor = Part("pivot/cloud_bubble_anchor");
  cloud.Show(lost);
  anchor.Show(lost);
  if (!lost) return;
  const int order = Owner().Get<Canvas>()->order + SORTING_ORDER_HEART;
  const Place bubble = anchor["cloud_bubble_anim"];
  if (auto* canvas = bubble->Get<Canvas>()) canvas->order = order;
  bubble["text"].Write(Format("−{0}", {cost.amount}));
  const Place heart = bubble["icon_01"];
  heart.Show();
  if (auto* canvas = heart->Get<Canvas>()) canvas->order = order;
  for (int i = 0; i < cloud->ChildCount(); ++i) {
    auto& follower = cloud->Child(i).GetOrAdd<UIRenderOrder>();
    follower.target = heart->Get<Graphic>();
    follower.offset = -1;
    follower.lazy_update = false;
    follower.SetExplicitTargetCanvas(*heart->GetInParents<Canvas>());
    follower.AdjustSorting();
  }
}

void UIM3LevelDescription::Start() {
  if (!anims || !anims->helper) return CloseSelf();
  anims->helper->INPUT_BLOCK_TIMEOUT_SEC = INPUT_BLOCK_TIMEOUT;
  if (tutorial.Start(*m3)) m3->boosters->Update();
  ShowGoals();
  SetupButtons();
  SetupCharacterImage();
  const G& g = *G::self;
  boosters_panel->ShowBoosters(*game, *m3->boosters, g.infinity_stock.Get());
  const auto can_choose = [this](std::uint32_t booster_id) { return FindOpenSlot(booster_id) != nullptr; };
  Part("pivot/text_select_boosters").Show(std::ranges::any_of(*game->boosters.available, can_choose));
  free_booster_widget.Init(Part("cards_right_layout/card_mini_anchor"),
                           {.ads = g.rewarded_ads.Get(),
                            .limits = g.limits.Get(),
                            .time_getter = G::GetTimeStamp,
                            .ads_conf = &SettingsOf<ConfRewardedAdsSettings>(*g.conf, "@marketing/ads_settings"),
                            .on_ad_impression_success = [this](const ItemAmount& booster,
                                                               SceneObject* icon) { OnBoosterApplied(booster, icon); },
                            .m3_boosters = m3->boosters.get(),
                            .has_slot = [this](std::uint32_t id) { return FindOpenSlot(id) != nullptr; },
                            .comes_anyway =
                                [this](std::uint32_t id) {
                                  const UIBoosterItem* const item = boosters_panel->Find(id);
                                  return item && !item->IsSimple();
                                },
                            .ab_testing = g.ab_testing.Get(),
                            .m3_level_attempt = level_sequence->GetCurrentLevelAttempt()});
  SetupMessageBubble();
  additional_avatars = GetAdditionalAvatars(*g.conf);
  SetupWidgets();
  OnInit();
  StartRoutine(OfferBooster(this));
}

// A bonus level shows no boosters.
const UIBoosterItem* UIM3LevelDescription::FindOpenSlot(std::uint32_t booster_id) const {
  const UIBoosterItem* const slot = game->IsBonusLevel() ? nullptr : boosters_panel->Find(booster_id);
  return slot && !slot->IsLocked() ? slot : nullptr;
}

void UIM3LevelDescription::SetupButtons() {
  Part("pivot/text_select_boosters").Write(L::T("Выберите бустеры:"));
  Part("pivot/green_btn_anchor/green_btn/image/text").Write(has_failed_level ? L::T("Повторить") : L::T("Играть"));
  Part("pivot/close_btn").OnPress([this] { Close(); });
  Part("pivot/green_btn_anchor/green_btn").OnPress([this] { OnStartLevel(); });
}

UIAvatarSpec UIM3LevelDescription::GetAvatarSpec() const {
  if (!game) return UIAvatarSpec::Rire("think", "think_idle");  // while the window is loaded
  if (has_failed_level || game->GetDifficulty() != M3LevelOfDifficulty::Normal) return UIAvatarSpec::Rire("determined");
  return game->level_number % 2 == 0 ? UIAvatarSpec::Rire("think", "think_idle") : UIAvatarSpec::Rire("plan");
}

void UIM3LevelDescription::SetupCharacterImage() {
  Part("character_icon").Show(has_failed_level);
  UIExtensions::SetAvatar(Part("texture_render/pivot"), GetAvatarSpec());
}

void UIM3LevelDescription::SetupMessageBubble() {
  const Place bubble = Part("message_bubble");
  const Canvas& window = *Owner().Get<Canvas>();
  auto& canvas = bubble.As<Canvas>();
  canvas.sorting_layer = window.sorting_layer;
  canvas.order = window.order + SORTING_ORDER_CANCEL_BUBBLE;
  bubble->GetOrAdd<OverrideCanvasSortingOnStart>();
}

// OfferBooster is for players who lose again and again.
Task<void> UIM3LevelDescription::OfferBooster(Ref<UIM3LevelDescription> window) {
  const Ref<Animator> animator = window->anims->helper->animator;
  while (window && animator && !animator->IsIn(UIAppearAnimations::StateOpen) &&
         !animator->IsIn(UIAppearAnimations::StateOpened))
    co_await NextFrame{};
  co_await Seconds{INPUT_BLOCK_TIMEOUT};
  if (!window || !window->m3 || window->level_decision != LevelDecision::Unknown ||
      window->game->level_number < BOOSTER_OFFER_LEVEL ||
      window->level_sequence->GetLossStreak() < BOOSTER_OFFER_ATTEMPTS)
    co_return;
  const M3Booster rainbow = window->m3->boosters->Find(M3BoosterType::Rainbow);
  const UIBoosterItem* const slot = rainbow.is_none() ? nullptr : window->FindOpenSlot(rainbow.conf->id);
  if (!slot || slot->IsSelected()) co_return;  // it can't be taken along, or comes anyway
  if (!slot->PlayerHasBooster() && !window->m3->boosters->GetOffer(slot->id)) co_return;  // none can be had
  if (!G::self->limits->IncIfNotMax(EnumLimit::booster_offer_pause, G::GetTimeStamp())) co_return;
  UIBoosterOffer::Show(
      rainbow, *window->m3->boosters,
      [window, rainbow] {
        if (window) window->ActivateBooster(rainbow);
      },
      [window](const SettledItems&) {
        if (window) window->ActivateRainbow();
      });
}

void UIM3LevelDescription::Update() {
  if (!m3) return;
  if (IsOutdated()) Dismiss();
  HideGvntCurrencyAtEnd();
  boosters_panel->Tick();
  UpdateBoosterPanel();
}

void UIM3LevelDescription::UpdateBoosterPanel() {
  if (m3) m3->boosters->Update();
  if (boosters_panel) boosters_panel->Update();
}

void UIM3LevelDescription::ActivateBooster(const M3Booster& booster) {
  boosters_panel->Activate(booster);
  UpdateBoosterPanel();
}

void UIM3LevelDescription::ActivateRainbow() {
  if (!m3) return;
  const M3Booster rainbow = m3->boosters->Find(M3BoosterType::Rainbow);
  if (!rainbow.is_none()) ActivateBooster(rainbow);
}

void UIM3LevelDescription::ActivateAllBoosters() {
  boosters_panel->ActivateAll();
  UpdateBoosterPanel();
}

void UIM3LevelDescription::OnBoosterApplied(const ItemAmount& booster, SceneObject* target) {
  if (IsGone() || !target || !boosters_panel) return;
  if (const ConfBase* conf = UIRewardUtils::GetConf(booster)) boosters_panel->AddTemporary(conf->id, target);
  SetupWidgets();
  OnInit();
}

const ProtoGvntPlayerAvatar* UIM3LevelDescription::GetAvatarProto(EnumPlayerAvatar avatar) const {
  return FindAvatarProto(additional_avatars, avatar);
}

void UIM3LevelDescription::OnStartLevel() {
  if (level_decision != LevelDecision::Unknown) return;
  game->SelectBoosters(boosters_panel->GetSelectedItems());
  game->AddOutlay(boosters_panel->GetSelectedSimpleItems(), *configs);
  auto event = GameAnalytics::MakeEvent<EventM3LevelStartFrom>();
  event.from_prev_level = from_prev_level;
  GameAnalytics::Event(event);
  if (OnPlay) OnPlay();
  level_decision = LevelDecision::WillPlay;
  CloseSelf();
}

// The first try to leave shows the warning, the second one leaves.
void UIM3LevelDescription::Close() {
  if (level_decision != LevelDecision::Unknown) return;
  if (lose_free_booster_popup) {
    m3->boosters->RemoveTemporaryBoosters();
    lose_free_booster_popup->Close();
    lose_free_booster_popup = nullptr;
  } else if (WarnOfLostBooster()) {
    return;
  }
  Dismiss();
}

bool UIM3LevelDescription::WarnOfLostBooster() {
  const std::vector<M3Booster> lent = m3 ? m3->boosters->GetTemporaryBoosters() : std::vector<M3Booster>();
  if (lent.empty()) return false;
  lose_free_booster_popup = std::make_unique<UIRejectFreeBoosterPopup>(Part("message_bubble"), lent.front(),
                                                                       [this] { lose_free_booster_popup = nullptr; });
  return true;
}

void UIM3LevelDescription::OnBackgroundClick() {
  if (level_decision == LevelDecision::Unknown && !lose_free_booster_popup && !WarnOfLostBooster()) Dismiss();
}

void UIM3LevelDescription::Dismiss() {
  if (level_decision != LevelDecision::Unknown) return;
  level_decision = LevelDecision::Rejected;
  CloseSelf();
}

bool UIM3LevelDescription::OnAndroidBack() {
  Close();
  return true;
}

void UIM3LevelDescription::OnClose() {
  UIWindowBase::OnClose();
  if (level_decision == LevelDecision::Rejected && OnRejectPlay) OnRejectPlay();
  for (const Ref<SceneObject>& object : std::exchange(hide_on_close, {}))
    if (object) object->SetActive(false);
}

void UIM3LevelDescription::OnRelease() {
  if (const Place cards = FindPart("cards_right_layout"))
    if (SceneObject* sheep = FindChildRecursive(cards, "sheep_icon")) Assets::Release(sheep);
  lent_layouts.GiveBack();
  if (boosters_panel) boosters_panel->Clean();
  if (m3) m3->Destroy();
  m3 = nullptr;
  if (title) title->Clean();
  if (goals) goals->Clean();
  if (goals_beside_streak) goals_beside_streak->Clean();
  UIWindowBase::OnRelease();
}

}  // namespace game
