#include "competitions/derby/windows/race_row.h"

#include <algorithm>
#include <cmath>

#include "common/l.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "core/text/text.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/canvas/rect_transform.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "ui/motion/open_states.h"
#include "ui/players/ui_helper.h"
#include "ui/rewards/item_pictures.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

void ShowChild(SceneObject& parent, std::uint32_t number) {
  SetActiveAllChildren(parent, false);
  if (number != 0 && int(number) <= parent.ChildCount()) parent.Child(int(number) - 1).SetActive(true);
}

void Unlock(SceneObject& object) {
  OpenOnce(AsComponent<Animator>(object));
}

}  // namespace

void UIRaceComponentTopEntry::SetState(bool is_shown) {
  SetActiveAllChildren(Owner(), is_shown);
  Enabled = is_shown;
}

// Name and picture of the participant

void UIRaceParticipantCredentialsView::SetupName(std::string name) {
  const std::string start = nickname_lenght == 0 ? name : Truncate(name, std::size_t(nickname_lenght));
  if (start.size() < name.size()) name = start + ".";
  Place(Owner())["nickname"].Write(Label::Literal(UIHelper::PlayerName(name)));
  if (!Enabled) SetState(true);
}

void UIRaceParticipantCredentialsView::SetupAvatar(const RaceAvatarRetriever::AvatarInfo& info) {
  const Place avatar = Place(Owner())["avatar"];
  SetActiveAllChildren(avatar, false);
  const Place plate = avatar[info.frame == EnumPlayerAvatarFrame::Gold ? "plate_gold" : "plate"];
  plate.Show();
  auto& image = plate["mask/avatar"].As<Image>();
  image.SetEnabled(info.avatar != nullptr);
  constexpr auto FIT = SpriteFit::FitInto;
  if (info.proto)
    SetPlayerAvatarImage(image, *info.proto, PlayerAvatarVariant::ProfileIcon, FIT,
                         RaceAvatarRetriever::OnPullablePrefabUsed);
  else if (info.avatar)
    UIExtensions::SetImage(image, *info.avatar, FIT);
  if (image.IsEnabled() && !Enabled) SetState(true);
}

// The track

Place UIRaceParticipantProgressView::ScorePlate() const {
  return Place(Owner())["score"];
}

Animator& UIRaceParticipantProgressView::Horse() const {
  return Place(Owner())["horse"].As<Animator>();
}

void UIRaceParticipantProgressView::SetupProgress(std::uint32_t score, std::uint32_t max) {
  moving.Stop();
  SetHorsePosition(float(score), max);
  SetScorePlateValue(score);
}

void UIRaceParticipantProgressView::SetHorsePosition(float score, std::uint32_t max) {
  auto& place = AsComponent<RectTransform>(Owner());
  place.SetAnchoredPosition({max == 0 ? 0 : score / float(max) * track_width, place.AnchoredPosition().y});
}

void UIRaceParticipantProgressView::SetScorePlateValue(std::uint32_t score) {
  ScorePlate()["image/text"].Write(Format("{0:N0}", {score}));
}

void UIRaceParticipantProgressView::SetScorePlateConnected(bool is_connected) {
  ScorePlate()["image/text"].Show(is_connected);
  ScorePlate()["image/no_internet"].Show(!is_connected);
}

void UIRaceParticipantProgressView::AnimateScorePlateUnlocked() {
  Unlock(ScorePlate());
}

void UIRaceParticipantProgressView::AnimateScorePlateLocked() {
  ScorePlate().As<Animator>().Play("closed");
}

float UIRaceParticipantProgressView::ResolveAnimationTime(float point_time, float max_time, std::uint32_t points) {
  return points == 0 ? 0 : std::min(point_time * float(points + 1) / 2, max_time);
}

void UIRaceParticipantProgressView::AnimateProgress(std::uint32_t initial, std::uint32_t current, std::uint32_t max) {
  if (initial >= current || initial >= max) return;
  moving.Stop();
  moving = StartRoutine(Move(this, initial, current, max));
}

Task<void> UIRaceParticipantProgressView::Move(Ref<UIRaceParticipantProgressView> row, std::uint32_t initial,
                                               std::uint32_t current, std::uint32_t max) {
  row->Horse().Play("race_horse_active_anim");
  row->AnimateScorePlateUnlocked();
  const std::uint32_t points = current - initial;
  const float time = ResolveAnimationTime(row->point_animation_time, row->max_animation_time, points);
  std::uint32_t shown = 0;
  for (float elapsed = 0; elapsed <= time && time > 0; co_await NextFrame{}) {
    elapsed += Scenes::Get().clock.delta;
    const float share = std::min(elapsed / time, 1.0f);
    if (elapsed / time * float(points) > float(shown)) row->SetScorePlateValue(initial + shown++);
    row->SetHorsePosition(std::lerp(float(initial), float(current), share), max);
  }
  row->SetScorePlateValue(current);
  row->Horse().Play("race_horse_idle_anim");
  if (row->OnProgressShown) row->OnProgressShown(current);
}

// Reward for the place

SceneObject& UIRaceParticipantResultView::Gift() const {
  return Place(Owner())["gifts/gifts_btn/image"];
}

SceneObject* UIRaceParticipantResultView::FindClaimButton() const {
  return Place(Owner()).Find("claim");
}

void UIRaceParticipantResultView::Init(std::function<void()> OnGiftBtn, std::function<void()> OnClaimBtn) {
  SetupPlace(0, false);
  Place(Owner())["placeholder_vfx"].Hide();
  Place(Owner())["medals"].OnPress(OnGiftBtn);
  Place(Owner())["gifts/gifts_btn"].OnPress(OnGiftBtn);
  const Place claim = FindClaimButton();
  if (!claim) return;
  claim["image/text"].Write(L::T("Забрать"));
  claim.OnPress(std::move(OnClaimBtn));
  claim.Hide();
}

void UIRaceParticipantResultView::SetupPlace(std::uint32_t place, bool is_paid) {
  ShowChild(Place(Owner())["medals"], place);
  ShowChild(Gift(), is_paid ? place : 0);
}

void UIRaceParticipantResultView::ShowHorse(bool is_shown) {
  Place(Owner())["horse"].Show(is_shown);
}

void UIRaceParticipantResultView::AnimateRewardUnlocked() {
  if (SceneObject* claim = FindClaimButton()) claim->SetActive(true);
  AsComponent<Animator>(Owner()).Play("opened");
}

void UIRaceParticipantResultView::AnimateRewardLocked() {
  AsComponent<Animator>(Owner()).Play("closed");
}

void UIRaceParticipantResultView::AnimateRewardNew() {
  if (SceneObject* claim = FindClaimButton()) claim->SetActive(true);
  Unlock(Owner());
  Place(Owner())["placeholder_vfx"].Show();
}

}  // namespace game
