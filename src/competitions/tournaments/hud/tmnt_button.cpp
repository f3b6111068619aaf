#include "competitions/tournaments/hud/tmnt_button.h"

#include "clubs/clubs_hub.h"
#include "common/feature_list.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "competitions/rainbow_rush/rainbow_rush_button.h"
#include "competitions/tournaments/hud/tmnt_individual_button.h"
#include "competitions/tournaments/hud/tmnt_rainbow_rush_button.h"
#include "competitions/tournaments/tmnt_windows.h"
#include "core/text/format.h"
#include "engine/motion/animator.h"
#include "net/content/dlc_dependencies.h"
#include "ui/players/ui_helper.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"
#include "world/hud/hud_elements.h"

namespace game {
namespace {

bool WelcomesOnlyNewbies() {
  return G::self->feature_list->IsEnable(EnumFeature::TMNT_WELCOME_ONLY_FOR_NEWBIE);
}

bool MustWelcome(const ITmnt& tmnt) {
  return WelcomesOnlyNewbies() && !TmntExtensions::HasWelcomed(tmnt, *G::self->tmnt_hub) &&
         UITmntHelper::CanInvite(tmnt);
}

template <class Window, class Welcome>
void OpenOrWelcome(ITmnt& any) {
  auto& tmnt = dynamic_cast<typename Window::Tmnt&>(any);
  if (MustWelcome(tmnt))
    Welcome::Open(tmnt);
  else
    Window::OpenFromIdleMode(tmnt);
}

void OpenBugz(ITmnt& any) {
  auto& tmnt = dynamic_cast<TmntBugz&>(any);
  const bool may_join = TmntExtensions::IsActive(tmnt) && !TmntExtensions::IsBeingCounted(tmnt);
  if (MustWelcome(tmnt) || (may_join && !tmnt.Hub().HasMetrics(tmnt)))
    UITmntBugzWelcome::Open(tmnt, UITmntBugzWelcome::Mode::WELCOME);
  else
    UITmntBugz::OpenFromIdleMode(tmnt);
}

void OpenChamps(ITmnt& any) {
  UITmntChamps::OpenFromIdleMode(dynamic_cast<TmntChamps&>(any));
}

constexpr TmntButton::Row INDIVIDUAL = {EnumTmntType::Individual, "assembly", "assembly_reward_anchor",
                                        "help_reward_anim/text", nullptr};
constexpr TmntButton::Row CHEST = {EnumTmntType::Chest, "club_cache", "club_tournament_reward_anchor",
                                   "help_reward_anim/text", OpenOrWelcome<UITmntChest, UITmntChestWelcome>};
constexpr TmntButton::Row CLUBS = {EnumTmntType::Clubs, "club_tournament", "club_tournament_reward_anchor", "",
                                   OpenOrWelcome<UITmntClubs, UITmntClubsWelcome>};
constexpr TmntButton::Row BUGZ = {EnumTmntType::Bugz, "garden_walk", "garden_walk_reward_anchor",
                                  "help_reward_anim/bug_icon/text", OpenBugz};
constexpr TmntButton::Row RAINBOW_RUSH = {EnumTmntType::RainbowRush, "rainbow_rush", "rainbow_rush_anchor",
                                          "help_reward_anim/text", nullptr};
constexpr TmntButton::Row CHAMPS = {EnumTmntType::Champs, "high_society", "high_society_reward_anchor", "",
                                    OpenChamps,           false};
constexpr TmntButton::Row BAKERY_MARATHON = {EnumTmntType::BakeryMarathon, "bakery_marathon",
                                             "bakery_marathon_reward_anchor", "help_reward_anim/cake_icon/text",
                                             OpenOrWelcome<UITmntBakeryMarathon, UITmntBakeryMarathonWelcome>};

const std::string PLAY_BUTTON = "ui_safe_area/play_btn_anchor/play_btn_anim",
                  HIGH_SOCIETY_ANCHOR = "/high_society_icon_anchor",
                  HIGH_SOCIETY_ASSET = "ui/idle_screen_icons/feature/high_society",
                  HIGH_SOCIETY_REMINDER = "high_society_anim/high_society_btn/image";

// Does for one icon what columns do for theirs.
struct IconWatch final : Component {
  void Update() override {
    if (!icon) return;
    icon->Check();
    icon->TryClaimPendingDisplayedScore();
  }
  Ref<TmntButton> icon;
};

template <class Icon>
void AddIcon(UIHudElements& hud, const TmntButton::Row& row) {
  const std::string name = row.name;
  hud.AddLeftIcon<Icon>({.name = name,
                         .asset = "ui/idle_screen_icons/feature/" + name,
                         .reminder = Format("{0}_anim/{0}_btn/image", {name})})
      .Init(row);
}

}  // namespace

void TmntButton::AddIcons(UIHudElements& hud) {
  AddIcon<TmntIndividualButton>(hud, INDIVIDUAL);
  AddIcon<TmntButton>(hud, CHEST);
  AddIcon<TmntButton>(hud, CLUBS);
  AddIcon<TmntButton>(hud, BUGZ);
  AddIcon<TmntRainbowRushButton>(hud, RAINBOW_RUSH);  // only one of the two shows at a time
  hud.AddLeftIcon<RainbowRushButton>({RainbowRushButton::NAME, RainbowRushButton::ASSET, RainbowRushButton::REMINDER});
  AddIcon<TmntButton>(hud, BAKERY_MARATHON);
}

void TmntButton::AddHighSocietyIcon(UIHudElements& hud) {
  const Place anchor = hud.Part(PLAY_BUTTON + HIGH_SOCIETY_ANCHOR);
  anchor.Hide();
  hud.AddIcon<TmntButton>(hud.bottom_icons, anchor,
                          {.name = CHAMPS.name, .asset = HIGH_SOCIETY_ASSET, .reminder = HIGH_SOCIETY_REMINDER})
      .Init(CHAMPS);
}

void TmntButton::AddHighSocietyIcon(Place screen) {
  const Place play = screen[PLAY_BUTTON], anchor = screen[PLAY_BUTTON + HIGH_SOCIETY_ANCHOR];
  anchor.Hide();
  auto& icon = AddComponentOnce<TmntButton>(anchor);
  icon.SetScoreAnimDelay(1.9f);
  icon.SetIconAnimParams(HIGH_SOCIETY_ASSET, CHAMPS.name, HIGH_SOCIETY_REMINDER);
  icon.Init(CHAMPS);
  play->GetOrAdd<IconWatch>().icon = &icon;
}

void TmntButton::Init(const Row& its_row) {
  row = &its_row;
  Check();
}

// Choice of the tournament

ITmnt* TmntButton::GetAllowedTmnt() const {
  ITmnt* const found = G::self->tmnt_hub->FindAvailable(row->type);
  if (!found || !found->IsAllowed() || found->Info().status == EnumTmntStatus::Incoming) return nullptr;
  return TmntExtensions::IsFinished(*found) ? nullptr : found;
}

// GetAllowedTmntAnnotation is for players without a club: the announcement asks them to join one in time.
const TmntInfo* TmntButton::GetAllowedTmntAnnotation() const {
  return TmntExtensions::IsForClubs(row->type) && G::self->clubs_hub->IsAvailableTmntIncAnnotation(*G::self->m3_levels)
             ? G::self->tmnt_hub->FindIncomingAnnotation(row->type)
             : nullptr;
}

bool TmntButton::TryGetEventInfo(bool& is_active, std::uint32_t& start_time) {
  if (GetAllowedTmntAnnotation()) {
    is_active = true;
    start_time = G::time_stamp();
    return true;
  }
  const ITmnt* const tmnt = GetAllowedTmnt();
  is_active = tmnt && TmntExtensions::IsActive(*tmnt);
  start_time = tmnt ? tmnt->Info().srtime : 0;
  return tmnt != nullptr;
}

// Check shows the button from the second look at the same tournament on.
void TmntButton::Check() {
  ITmnt* const found = GetAllowedTmnt();
  const bool is_same = found && found == last_tmnt;
  last_tmnt = found;
  const TmntInfo* const announced = GetAllowedTmntAnnotation();
  tmnt_annotation = announced ? std::optional(*announced) : std::nullopt;
  TryShow(is_same || announced);
  if (!is_same) return;
  // The clock was set back, or the servers have prolonged it.
  if (!timer->IsEnabled() && TimerSecondsLeft() > 0) timer->SetEnabled(true);

  const std::uint32_t id = found->Info().id;
  const std::int32_t place = G::self->tmnt_hub->FindRatingPlaceIdx(*found) + 1;
  if (LastSeenPlace(id) == 0) SetLastSeenPlace(id, place);
  const bool is_active = TmntExtensions::IsActive(*found);
  ShowPlace(place > 0 || !is_active);
  if (place > 0 && is_active && !IsInAnimation()) SetTextPlace(LastSeenPlace(id));
  OnAfterCheck(*found);
  if (row->has_mark) UpdateMark();
}

// Icon of the tournament

Place TmntButton::Button() const {
  return Place(Owner())[Format("{0}_anim/{0}_btn", {row->name})];
}

SceneObject& TmntButton::Image(const std::string& path) const {
  return Button()["image/" + path];
}

void TmntButton::InitIcon() {
  if (timer) return;
  CreteIconAnim();
  Button().OnPress([this] { OnTap(); });
  InitSpecial();
  timer = &UIHelper::AddTimerViewWithLeadingMinutes(Image("time_counter/image/text_counter"));
}

void TmntButton::TryShow(bool show) {
  if (show) InitIcon();
  if (IsVisible() == show) return;
  if (show) {
    timer->SetEnabled(true);
    timer->Init([this] {
      if (last_tmnt) return TimerSecondsLeft();
      return tmnt_annotation ? G::self->tmnt_hub->SecondsToStart(*tmnt_annotation, G::time_stamp()) : 0;
    });
    timer->on_time_run_out = [this] { OnTimerRunOut(); };
  }
  StopChanges();
  Owner().SetActive(show);
}

std::uint32_t TmntButton::TimerSecondsLeft() const {
  return last_tmnt->SecondsLeft(G::time_stamp());
}

void TmntButton::OnTimerRunOut() {
  if (last_tmnt && !TmntExtensions::IsFinished(*last_tmnt)) ReplaceTimerLabel(L::T("Подсчет"));
}

void TmntButton::ReplaceTimerLabel(std::string text) {
  timer->SetEnabled(false);
  ShowPlace(false);
  Place(timer->Owner()).Write(std::move(text));
}

SceneObject* TmntButton::PlacePlate() {
  return &Image("result_counter/image");
}

void TmntButton::ShowPlace(bool show) {
  Image("result_counter").SetActive(show && timer->IsEnabled());
}

void TmntButton::SetTextPlace(std::int32_t place) {
  UIExtensions::SetNumIfChanged(AsComponent<Label>(Image("result_counter/image/mask/text_counter")), place);
}

void TmntButton::UpdateMark() {
  if (WelcomesOnlyNewbies()) ShowMark(last_tmnt && IsVisible() && MustWelcome(*last_tmnt));
}

void TmntButton::ShowMark(bool show) {
  const Place mark = Place(Owner())[Format("{0}_anim/club_icon_mark", {row->name})];
  if (mark->IsActiveSelf() == show) return;
  mark.Show(show);
  if (show) GetFirstComponent<Animator>(mark)->Play("open");
}

void TmntButton::OnTap() {
  if (last_tmnt && G::self->dlc_dependencies->CheckEssentialsWithUI(DLCDependencies::Activity::Tmnt)) {
    if (row->open) TmntHub::MakeRemindPause();
    OnClick(*last_tmnt);
  } else if (tmnt_annotation) {
    UITmntIncomingAnnouncement::Open(*tmnt_annotation);
  }
}

bool TmntButton::TryClaimPendingDisplayedScore() {
  auto* const tmnt = IsVisible() ? dynamic_cast<TmntBase*>(GetAllowedTmnt()) : nullptr;
  return tmnt && ShowChanges(tmnt->ClaimPendingDisplayedScore(), tmnt->Info().id,
                             G::self->tmnt_hub->FindRatingPlaceIdx(*tmnt) + 1);
}

}  // namespace game
