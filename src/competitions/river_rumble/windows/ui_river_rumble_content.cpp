/*
 * Draws the river with its lilies and avatars, and replays how the participants move from one
 * stage to the next. OnStart has to come first: it sets up the previous stage and fills the lists
 * that the other methods use. PlayProgress then starts Replay, which moves the avatars, updates
 * the counters and calls back at the end. In the list of the others the losers come before the
 * winners, and Replay picks who falls by that order. Avatars and lilies share one parent, so
 * places are given in its local space.
 */
#include "competitions/river_rumble/windows/ui_river_rumble_content.h"

#include <algorithm>

#include "common/l.h"
#include "common/object_tree.h"
#include "competitions/river_rumble/river_rumble.h"
#include "competitions/river_rumble/river_rumble_helper.h"
#include "core/text/format.h"
#include "engine/base/random.h"
#include "engine/canvas/rect_transform.h"
#include "engine/device/screen.h"
#include "engine/drawing/camera.h"
#include "ui/place.h"
#include "ui/ui.h"

namespace game {
namespace {

Vec2 SizeOf(SceneObject& object) {
  return AsComponent<RectTransform>(object).Size();
}

float Between(float from, float to) {
  return std::lerp(from, to, engine::Random::Shared().Value());
}

bool IsOnRightHalf(const SceneObject& object) {
  return UI::camera->WorldToScreen(object.transform.Position()).x > float(engine::Screen::Get().Width()) / 2;
}

// Only the button is switched off; the object stays visible and keeps its animations.
void StopTaking(SceneObject& button) {
  AsComponent<engine::Button>(button).SetEnabled(false);
}

}  // namespace

// The contest must have at least one step, or the subtraction below wraps. The previous stage is
// cut to the last step, the new one is not, and Replay checks it before use.
void UIRiverRumbleContent::OnStart(const RiverRumble& rumble, std::uint32_t previous_stage, std::uint32_t new_stage) {
  rr = &rumble;
  prev_progress = std::min<std::size_t>(previous_stage, rr->steps.size() - 1);
  new_progress = new_stage;
  tooltip = &Place(Owner())["tooltip"].As<UITooltip>();
  reward = Place(Owner())["gold_plate"];
  const Place parent = Place(Owner())["lilies"];
  // Counted before any avatar is added, so that Update can place all avatars behind the lilies in
  // the list and thus draw them on top.
  start_sibling_index = parent->ChildCount();
  for (int i = 0; i < start_sibling_index; ++i) {
    const Place lily = *lilies.emplace_back(&parent->Child(i));
    lily.OnPress([this, lily] { OnShowTooltip(lily); });
  }
  for (SceneObject* lily : lilies) lily->SetActive(false);
  // Stages can share a lily, so all are hidden first and then those from the previous stage onward
  // are shown. Lilies already left behind, and those no stage uses, stay hidden.
  for (std::size_t stage = prev_progress; stage < rr->steps.size(); ++stage) LilyOf(stage).SetActive(true);
  reward.OnPress([this] { OnShowTooltip(*reward); });

  // Losers have to be added before winners, since Replay lets the first entries of the list fall.
  AddOthers(rr->steps[prev_progress].lose_players, CountLosers(prev_progress));
  AddOthers(rr->steps[prev_progress].win_players, CountWinners(prev_progress));
  my_player = AddPlayer("tpl_my_avatar", UIRiverRumbleHelper::MakeOwnParticipant(), OwnPlace(LilyOf(prev_progress)));
  // Only a river without a replay lets the player's avatar be tapped; otherwise it is about to
  // jump.
  if (prev_progress == new_progress) Place(my_player->Owner()).OnPress([this] { OnShowTooltip(my_player->Owner()); });
  all = players;
  all.push_back(my_player);
  ShowProgress(prev_progress);
  ShowPlayers(prev_progress);
}

void UIRiverRumbleContent::ShowProgress(std::size_t stage) {
  const std::uint32_t target = rr->target_progress;
  Place(Owner())["progress/text"].Write(Format("{0}/{1}", {std::min<std::size_t>(stage, target), target}));
}

// The player is added on both sides: with 9 opponents at first and 6 now, the text is 7/10.
void UIRiverRumbleContent::ShowPlayers(std::size_t stage) {
  Place(Owner())["players/text"].Write(
      Format("{0}/{1}", {rr->steps[stage].count_players + 1, rr->steps[0].count_players + 1}));
}

// Places of the participants

// LilyOf spreads the stages over the whole river, however many there are. Neighbours may share a lily.
SceneObject& UIRiverRumbleContent::LilyOf(std::size_t stage) const {
  // With 5 steps and 9 lilies the stages take lilies 0, 2, 4, 6 and 8; with 3 lilies they take 0,
  // 0, 1, 1 and 2. The lower bound of 1 avoids a division by zero for a single step.
  return *lilies.at(stage * (lilies.size() - 1) / std::max<std::size_t>(rr->steps.size() - 1, 1));
}

// The prototype limits how many avatars are drawn; the counter still shows the real number of
// players.
std::size_t UIRiverRumbleContent::CountWinners(std::size_t stage) const {
  return std::min<std::size_t>(rr->steps[stage].win_players.size(), rr->FindProto()->each_step_win_avatars_num);
}

std::size_t UIRiverRumbleContent::CountLosers(std::size_t stage) const {
  return std::min<std::size_t>(rr->steps[stage].lose_players.size(), rr->FindProto()->each_step_drop_avatars_num);
}

void UIRiverRumbleContent::AddOthers(const std::vector<RiverRumbleParticipant>& participants, std::size_t count) {
  // Counts down because a higher index stands farther back, so those at the back are added first.
  // The index given to RandomPlace therefore runs from count to 1.
  for (std::size_t i = count; i > 0; --i) {
    const Player player = AddPlayer("tpl_other_avatar", participants[i - 1], {});
    player->Placement().SetLocalPosition(RandomPlace(LilyOf(prev_progress), i, count));
    player->RandomizeScale();
    players.push_back(player);
  }
}

UIRiverRumbleContent::Player UIRiverRumbleContent::AddPlayer(const char* tpl, const RiverRumbleParticipant& participant,
                                                             Vec3 place) {
  SceneObject& object = CloneTpl(Place(Owner())[tpl]);
  // Keep::Local leaves the clone's local values as they are under the new parent, and the place
  // set next is meant in that space.
  object.SetParent(Place(Owner())["lilies"], Keep::Local);
  object.transform.SetLocalPosition(place);
  object.SetActive(true);
  auto& player = AsComponent<UIRiverRumblePlayer>(object);
  player.Init(participant);
  return &player;
}

// The others stand to the left and right by turns, and ever farther back.
Vec3 UIRiverRumbleContent::RandomPlace(Place lily, std::size_t index, std::size_t count) const {
  const Vec3 at = lily->transform.LocalPosition();
  const Vec2 room = SizeOf(lily["point"]), size = SizeOf(Place(Owner())["tpl_other_avatar"]);
  // The front row starts 3 units above the lily's near edge. With a room 80 high and 4 avatars,
  // each stands 10 farther back than the one before, and the last is 40 behind the start.
  const float side = (room.x - size.x) / 2, front = at.y - room.y / 2 + size.y / 2 + 3;
  return {index % 2 == 0 ? Between(at.x - side, at.x) : Between(at.x, at.x + side),
          front + room.y / 2 / float(count) * float(index), at.z};
}

Vec3 UIRiverRumbleContent::OwnPlace(Place lily) const {
  const Vec3 at = lily->transform.LocalPosition();
  const Vec2 room = SizeOf(lily["point"]), size = SizeOf(Place(Owner())["tpl_my_avatar"]);
  // Without those 3 units and without a row, the player stands in front of opponents of the same
  // height, and Update draws the lowest last.
  return {at.x, at.y - room.y / 2 + size.y / 2, at.z};
}

Vec3 UIRiverRumbleContent::WaterPlace(Place lily, std::size_t index) const {
  const Place water = lily.Find("water");
  const int count = water ? water->ChildCount() : 0;
  // A lily without water or without places in it gives the parent's origin.
  if (count == 0) return {};
  // The first participants get a place each; those beyond the number of places share one picked at
  // random.
  const int place = index < std::size_t(count) ? int(index) : engine::Random::Shared().Range(0, count);
  return lily->Parent()->transform.PointToLocal(water->Child(place).transform.Position());
}

// Update draws participants who stand lower in front of the others.
void UIRiverRumbleContent::Update() {
  // Frames can come before OnStart, when there is neither a tooltip nor a player to work on.
  if (!rr) return;
  if (tooltip->Owner().IsActiveSelf() && UI::IsTouchBegan()) tooltip->Hide();
  // Stable, so that two avatars at the same height don't change places from frame to frame. The
  // order is made anew each time because they move.
  std::ranges::stable_sort(all, std::greater{},
                           [](const Player& player) { return player->Placement().LocalPosition().y; });
  for (std::size_t i = 0; i < all.size(); ++i) all[i]->Owner().SetSiblingIndex(start_sibling_index + int(i));
}

// The replay

void UIRiverRumbleContent::PlayProgress(bool won, std::function<void()> on_complete) {
  for (SceneObject* lily : lilies) StopTaking(*lily);
  StopTaking(*reward);
  StartRoutine(Replay(won, std::move(on_complete)));
}

// Replay moves the player first. If the player has lost, one opponent fewer drops out, and goes on in the player's
// place.
Task<void> UIRiverRumbleContent::Replay(bool won, std::function<void()> on_complete) {
  // A stage beyond the last step has nowhere to jump to, so the replay is over at once, but the
  // caller is still told.
  if (new_progress >= rr->steps.size()) co_return on_complete();
  // With 3 losers and 5 winners, a player who won sees entries 0 to 2 fall and 3 to 7 go on. After
  // a defeat only 0 and 1 fall and entry 2 goes on, so the number in the water stays 3 with the
  // player.
  const std::size_t winners = CountWinners(prev_progress), losers = CountLosers(prev_progress),
                    falling = won || losers == 0 ? losers : losers - 1;
  SceneObject& target = LilyOf(new_progress);
  const float jump_time = avatar_prepare_move_time + avatar_move_time;
  co_await Seconds{0.5f};
  if (won) {
    // The others wait until the player has landed, and the progress changes only then.
    Jump(*my_player, OwnPlace(target), Surface::Lily);
    co_await Seconds{jump_time};
    AsComponent<Animator>(target).SetTrigger("reaction");
    co_await Seconds{avatar_landing_time};
    ShowProgress(new_progress);
    Place(Owner())["progress/vfx"].Show();
  }
  const auto go_on = [this, &target, winners, losers](std::size_t i) {
    // Gives the winners the same rows as in AddOthers: of 8 entries, 3 to 7 get rows 5 to 1. An
    // opponent who goes on in the player's place gets row 6, and the lower bound of 1 covers the
    // case that there are no winners.
    Jump(*players[i], RandomPlace(target, winners + losers - i, std::max<std::size_t>(winners, 1)), Surface::Lily);
  };
  auto going_on = JumpInTurn(falling, winners + losers, jump_time + avatar_landing_time, go_on);
  co_await std::move(going_on);

  if (!won) Jump(*my_player, WaterPlace(target, 0), Surface::Water);
  const auto fall = [this, &target, won](std::size_t i) {
    // After a defeat the player has the first place in the water, so the others start from the
    // second.
    Jump(*players[i], WaterPlace(target, won ? i : i + 1), Surface::Water);
  };
  auto all_falling = JumpInTurn(0, falling, jump_time, fall);
  co_await std::move(all_falling);

  if (falling > 0) UIRiverRumbleHelper::PlaySoundFailAvatars();
  ShowPlayers(new_progress);
  Place(Owner())["players/vfx"].Show();
  // If both stages share a lily, it must stay open, as everyone now stands on it.
  if (SceneObject& left = LilyOf(prev_progress); &left != &target) AsComponent<Animator>(left).SetTrigger("close");
  co_await Seconds{1};
  if (won && winners > 0) {
    auto telling = ShowTooltip(&my_player->Owner());
    co_await std::move(telling);
  }
  on_complete();
}

// The gaps between jumps are taken out of rest, which thus counts from the first jump. With a rest
// of 1 second and gaps of 0.1 and 0.15, 0.75 remains after the third jump. An empty range waits
// the whole rest.
Task<void> UIRiverRumbleContent::JumpInTurn(std::size_t first, std::size_t end, float rest,
                                            std::function<void(std::size_t)> jump) {
  constexpr float LONGEST_GAP = 0.2f;
  for (std::size_t i = first; i < end; ++i) {
    jump(i);
    if (i + 1 == end) break;
    const float gap = Between(0, LONGEST_GAP);
    rest -= gap;
    co_await Seconds{gap};
  }
  if (rest > 0) co_await Seconds{rest};
}

void UIRiverRumbleContent::Jump(UIRiverRumblePlayer& player, Vec3 place, Surface kind) {
  player.PlayAnimationMove(kind == Surface::Lily);
  const auto on_arrival = [this, kind] {
    UIRiverRumbleHelper::PlaySoundJumpCompleteAvatar();
    // Only arrivals on the lily make it react, and it is the lily of the new stage, where all such
    // jumps end.
    if (kind == Surface::Lily) AsComponent<Animator>(LilyOf(new_progress)).SetTrigger("reaction");
  };
  player.Move(place, avatar_move_time, avatar_prepare_move_time, on_arrival);
}

// Tooltips

void UIRiverRumbleContent::OnShowTooltip(SceneObject& target) {
  if (auto* animator = reward->Get<Animator>()) animator->Rebind();
  if (auto* player = target.Get<UIRiverRumblePlayer>())
    player->animator->Play("river_rumble_plate_good_landing_anim");
  else if (reward == &target)
    UIRiverRumbleHelper::PlaySoundTapGoldPile();
  else
    UIRiverRumbleHelper::PlaySoundTapWaterlily();
  StartRoutine(ReplaceTooltip(&target));
}

Task<void> UIRiverRumbleContent::ReplaceTooltip(Ref<SceneObject> target) {
  // The old tooltip has to be gone before the new one is shown, for both are the same object with
  // another text.
  if (tooltip->Owner().IsActiveSelf()) {
    tooltip->Hide();
    while (tooltip->Owner().IsActiveSelf()) co_await NextFrame{};
  }
  auto showing = ShowTooltip(target);
  co_await std::move(showing);
}

Task<void> UIRiverRumbleContent::ShowTooltip(Place target) {
  using Arrow = UITooltip::TooltipArrow;
  co_await engine::EndOfFrame{};
  // The target is checked after the wait, since it may have gone by the end of the frame.
  if (!target) co_return;
  Arrow arrow = IsOnRightHalf(target) ? Arrow::down_right : Arrow::down_left;
  if (target->Get<UIRiverRumblePlayer>()) {
    // Cut to the last step, because the progress may lie beyond it.
    const std::size_t stage = std::min<std::size_t>(rr->progress, rr->steps.size() - 1);
    constexpr const char* LEFT = "Осталось {0} игроков!";
    tooltip->Text(L::P(LEFT, LEFT, rr->steps[stage].count_players + 1));
    // On the first stage the arrow leans left, on later ones it points straight down, whichever
    // half of the screen the avatar is on.
    arrow = rr->progress == 0 ? Arrow::down_left : Arrow::down;
  } else if (target == reward) {
    tooltip->Text(L::T("Главный приз будет поровну разделен между победителями!"));
    arrow = Arrow::right;
  } else {
    tooltip->Text(L::T("Проходите уровни с первого раза, чтобы прыгать по кувшинкам!"));
  }
  tooltip->UseArrow(arrow);
  tooltip->Show(target.Get());
}

}  // namespace game
