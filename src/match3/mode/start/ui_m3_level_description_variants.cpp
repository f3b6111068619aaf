#include "match3/mode/start/ui_m3_level_description_variants.h"

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/motion/animator.h"
#include "match3/flow/level_sequence.h"
#include "match3/session/game_session.h"
#include "minievents/foster_kid/mesa_foster_kid.h"
#include "minievents/horoscope/mesa_horoscope.h"
#include "minievents/mesa_extensions.h"
#include "minievents/nestling/mesa_nestling.h"
#include "progression/inventory/limits.h"
#include "shop/offers.h"
#include "shop/offers/kinds/bonus_offers.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/numbered_places.h"
#include "ui/widgets/smooth_progress_bar.h"
#include "world/characters/avatars/avatars.h"

namespace game {
namespace {

constexpr const char* PRESENT = "present_0{0}";

// ShowLevelOf counts among the mini-event's levels, instead of showing the story's number.
void ShowLevelOf(UIM3LevelDescription& window, const IMesaGameplay& gameplay) {
  const std::string number = Format("{0}/{1}", {gameplay.GetProgressCurrent() + 1, gameplay.GetProgressMax()});
  window.Part("pivot/title/text").Write(Format(L::T("Уровень {0}"), {number}));
}

// ShowCharacter shows the character at the first try, too.
void ShowCharacter(UIM3LevelDescription& window) {
  window.Part("character_icon").Show();
  UIExtensions::SetAvatar(window.Part("texture_render/pivot"), window.GetAvatarSpec());
}

}  // namespace

void UIM3LevelDescriptionHard::OnInit() {
  Part("pivot/text_hard").Write(L::T("сложный"));
}

void UIM3LevelDescriptionVeryHard::OnInit() {
  Part("pivot/text_super_hard").Write(L::T("очень сложный"));
  SetupDoubleStarsIcon();
}

void UIM3LevelDescriptionVeryHard::SetupDoubleStarsIcon() {
  const Place icon = FindPart("pivot/green_btn_anchor/green_btn/image/stars_icon");
  if (!icon) return;
  SpecialOffersManager& offers = *G::self->special_offers;
  const auto show_stars = [icon, stars = level_sequence->economics.GetRewardAmountStars(*game->level)] {
    ShowStars(icon, stars);
  };
  show_stars();
  on_starfall_refreshed = offers.SubscribeToRefresh(show_stars);  // a starfall may end meanwhile
  SpecialOffer* const starfall = offers.ActiveOfferFromGroup(EnumSpecialOfferGroup::Starfall);
  if (!starfall || !starfall->IsRunning()) return;
  const LimitId pause(EnumLimit::special_offer_day_pause, std::uint32_t(EnumSpecialOfferGroup::Starfall));
  if (G::self->limits->IncIfNotMax(pause, G::GetTimeStamp())) starfall->OnHUDIconClick(false);
}

void UIM3LevelDescriptionVeryHard::ShowStars(Place icon, std::int64_t stars) {
  const auto* const starfall = dynamic_cast<SpecialOfferStarfall*>(
      G::self->special_offers->ActiveOfferFromGroup(EnumSpecialOfferGroup::Starfall));
  if (starfall && starfall->IsRunning()) stars += starfall->GetBonusStarsCount(stars);
  icon.Show(stars > 1);
  icon["text"].Write(Format("x{0}", {stars}));
}

void UIM3LevelDescriptionBonus::OnInit() {
  Part("pivot/title/text").Write(L::T("Бонусный Уровень"));
  const Place task = Part("pivot/text_select_boosters");
  task.Write(L::T("Собери как можно больше монет за ограниченное количество ходов!"));
  task.Show();
  for (const char* part : {"boosters_horizontal_panel", "goals_horizontal_panel_sheep", "help_btn"})
    Part(std::string("pivot/") + part).Hide();
  goals->SetActive(false);
}

void UIM3LevelDescriptionMesaSequence::Start() {
  UIM3LevelDescription::Start();
  const MesaBase& mesa = Mesa();
  const IMesaGameplay& gameplay = *mesa.gameplay;
  for (const std::string& card : HiddenCards()) Part("cards_right_layout/" + card).Hide();
  const Place anchor = Part("pivot/progressbar_anchor");
  anchor.Show();
  milestone_root = anchor["progressbar_anim/progressbar"];
  LinearSmoothProgressBar::Setup(milestone_root["progressbar"])
      .SetProgress(float(gameplay.GetProgressCurrent()) / float(gameplay.GetProgressMax()), false);
  SetupMilestones(mesa);
  ShowLevelOf(*this, gameplay);
  event_handler = std::make_unique<UIMesaEventHandler>(
      *this, mesa, UIMesaEventHandler::Types{EnumMesaUIEvent::M3RewardsIntroLevelDesc});
  event_handler->SetupUIEventsProcessing(
      [window = Ref(this)](UIMesaEventHandler::EventPtr, UIMesaEventHandler::LoopStatus&) {
        return AnimateRewardMilestones(window);
      });
}

void UIM3LevelDescriptionMesaSequence::SetupMilestones(const MesaBase& mesa) {
  constexpr float WAY_LENGTH = 420;
  const auto& milestones = mesa.conf.milestones;
  const std::vector<SceneObject*> presents = FillPlaces(milestone_root, PRESENT, milestones.size(), true);
  for (std::size_t i = 0; i < presents.size(); ++i) {
    const Place present = presents[i];
    present.Show(!mesa.milestones.IsComplete(int(i)));
    if (!present->IsActiveSelf()) continue;
    const float share = Clamp01(float(milestones[i].progress) / float(mesa.gameplay->GetProgressMax()));
    const Vec3 place = present->transform.LocalPosition();
    present->transform.SetLocalPosition({WAY_LENGTH * share - WAY_LENGTH / 2, place.y, place.z});
    present.As<Animator>().Play("opened");
  }
}

Task<void> UIM3LevelDescriptionMesaSequence::AnimateRewardMilestones(Ref<UIM3LevelDescriptionMesaSequence> window) {
  co_await NextFrame{};
  if (!window) co_return;
  float delay = 0.5f;
  for (int i = 1; const Place present = window->milestone_root.Find(Format(PRESENT, {i})); ++i) {
    if (!present->IsActiveSelf()) continue;
    window->StartRoutine(AnimateRewardMilestone(present, delay));
    delay += 0.2f;
  }
}

Task<void> UIM3LevelDescriptionMesaSequence::AnimateRewardMilestone(Ref<SceneObject> present, float delay) {
  AsComponent<Animator>(*present).Play("closed");
  co_await Seconds{delay};
  if (present) AsComponent<Animator>(*present).Play("open");
}

bool UIM3LevelDescriptionMesaSequence::IsOutdated() const {
  return !Mesa().IsActive();
}

void UIM3LevelDescriptionMesaSequence::SetupCharacterImage() {
  ShowCharacter(*this);
}

void UIM3LevelDescriptionMesaSequence::OnClose() {
  event_handler.reset();
  UIM3LevelDescription::OnClose();
}

MesaBase& UIM3LevelDescriptionFosterKid::Mesa() const {
  return *G::self->mesa_manager->Get<MesaFosterKid>();  // its time may have run out while the window opened
}
UIAvatarSpec UIM3LevelDescriptionFosterKid::GetAvatarSpec() const {
  return UIAvatarSpec::Veraz(has_failed_level ? "sad" : "veraz_happy_pose");
}

MesaBase& UIM3LevelDescriptionNestling::Mesa() const {
  return *G::self->mesa_manager->Get<MesaNestling>();
}
UIAvatarSpec UIM3LevelDescriptionNestling::GetAvatarSpec() const {
  return UIAvatarSpec::RireWithBird(has_failed_level ? "bird_lose" : "bird_startlevel");
}

void UIM3LevelDescriptionHoroscopeBase::Start() {
  UIM3LevelDescription::Start();
  ShowLevelOf(*this, *G::self->mesa_manager->Get<MesaHoroscope>()->gameplay);
}

bool UIM3LevelDescriptionHoroscopeBase::IsOutdated() const {
  return !G::self->mesa_manager->Get<MesaHoroscope>()->IsActive();
}

void UIM3LevelDescriptionHoroscopeBase::SetupCharacterImage() {
  ShowCharacter(*this);
}

void UIM3LevelDescriptionHoroscopeDisposable::Start() {
  UIM3LevelDescriptionHoroscopeBase::Start();
  Part("pivot/goals_horizontal_panel/3hs_backplate/text").Write(L::T("Уровень можно пройти только с одной попытки!"));
}

}  // namespace game
