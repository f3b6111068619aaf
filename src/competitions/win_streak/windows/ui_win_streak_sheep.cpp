/*
 * Shows a streak as a sheep on a meadow, with a place for each count of wins. RegisterRows
 * registers two windows of this class, a long meadow that scrolls and a short one that fits. Start
 * sets the scene as it was last shown, then leaves it to two coroutines: AnimSheep moves the sheep
 * to the present wins and keeps it idling, AnimClouds drifts the clouds. The window may close
 * while they wait, so they test their Ref before using it again. Despite its name, cur_step counts
 * wins.
 */
#include "competitions/win_streak/windows/ui_win_streak_sheep.h"

#include <algorithm>
#include <string>
#include <vector>

#include "assets/assets.h"
#include "common/object_tree.h"
#include "competitions/win_streak/win_streak.h"
#include "core/text/format.h"
#include "engine/base/easing.h"
#include "engine/base/random.h"
#include "engine/canvas/scroll_view.h"
#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "engine/scene/scene.h"
#include "ui/motion/vfx.h"
#include "ui/place.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui.h"
#include "ui/windows/window_class.h"

namespace game {
namespace {

// The index is the number of wins, from 0. MEADOW and MEADOW_SCROLL need equally many entries, ten
// each, because LastPlace takes its limit from the positions and applies it to both.
constexpr Vec2 MEADOW[] = {{-1011, -127}, {-791, -133}, {-576, -142}, {-359, -158}, {-146, -111},
                           {69, -131},    {281, -97},   {500, -119},  {670, -120},  {899, -78}};
constexpr float MEADOW_SCROLL[] = {0, 0.03f, 0.06f, 0.21f, 0.38f, 0.53f, 0.71f, 0.85f, 0.93f, 1};
constexpr Vec2 SHORT_MEADOW[] = {{-1011, -127}, {-791, -120}, {-630, -80}, {-380, -40}};

constexpr float SHEEP_SCALE = 40, JUMP_SECONDS = 0.65f, MOVE_SECONDS = 0.85f;
constexpr std::string_view VIEWPORT = "content/scroll_view/viewport/content";

// A cloud drifts to the left end, and comes again from the right.
struct Cloud {
  static constexpr float LEFT_END = -1190;

  Cloud(Vec2 start, float come_from) : from(start), again({come_from, start.y}) { SetOut(start); }
  void SetOut(Vec2 start) {
    from = start;
    t = 0;
    // Each trip draws its own speed, at least 14 units a second. From -890 there are 300 units to
    // the left end, which at a speed of 15 take 20 seconds.
    duration = (start.x - LEFT_END) / float(Random::Shared().Range(1, 7) + 13);
  }
  Vec2 Drift(float seconds) {
    // Arrival is noticed on the call after it, so the cloud is drawn at the left end once before
    // it starts again from the right.
    if (t >= duration) {
      SetOut(again);
      return again;
    }
    t += seconds;
    return {std::lerp(from.x, LEFT_END, std::min(1.0f, t / duration)), from.y};
  }

  Vec2 from, again;
  float t = 0, duration = 0;
};

constexpr Vec2 CLOUDS[] = {{-1020, 168}, {-888, 198}, {-785, 105}, {-660, 113}, {-506, 193},
                           {-235, 168},  {-103, 198}, {125, 113},  {0, 105},    {278, 193},
                           {550, 168},   {681, 198},  {910, 113},  {785, 105},  {1063, 193}};

// The row may ask for no more than the 15 starts in CLOUDS, as first() requires.
std::vector<Cloud> MakeClouds(const UIWinStreakSheep::Row& row) {
  std::vector<Cloud> clouds;
  for (const Vec2 start : std::span(CLOUDS).first(row.clouds)) clouds.emplace_back(start, row.clouds_come_from);
  return clouds;
}

// LastingClouds keeps the clouds of the long meadow, which go on where they were when the window opens again.
std::vector<Cloud>& LastingClouds(const UIWinStreakSheep::Row& row) {
  // Only the first call's row counts, since the static is filled once. That suits a single kind of
  // window, and AnimClouds comes here just for the one that scrolls.
  static std::vector<Cloud> clouds = MakeClouds(row);
  return clouds;
}

}  // namespace

void UIWinStreakSheep::RegisterRows() {
  WindowClass::Register<UIWinStreakSheep>(SHEEP, {MEADOW, MEADOW_SCROLL, std::size(CLOUDS), 1250},
                                          {.prefab = "ui/event/win_streak/ws_sheep/ws_sheep_main_screen"});
  // The empty scroll table makes Scrolls() false, so this window never touches scroll and has
  // clouds of its own. Its four places stand for 0 to 3 wins.
  WindowClass::Register<UIWinStreakSheep>(BEE, {SHORT_MEADOW, {}, 6, -150},
                                          {.prefab = "ui/event/win_streak/ws_sheep/ws_sheep22_main_screen"});
}

void UIWinStreakSheep::Start() {
  ShowTitleAndButtons("Путешествие овечки");
  ShowTimer();
  const std::string panel(PANEL);
  content = Part(panel + std::string(VIEWPORT));
  // Takes the wins shown last time as the sheep's starting place and marks the present ones as
  // shown. If the count is unchanged at the next opening, the sheep stays where it is.
  cur_step = std::exchange(win_streak->last_showed_win, win_streak->GetAmountWins());
  if (Scrolls()) {
    scroll = &Part(panel + "content/scroll_view").As<ScrollView>();
    scroll->SetHorizontalPosition(ScrollTargetPositionForProgress(cur_step));
  }
  ShowRewards();
  CreateSheep();
  StartRoutine(AnimSheep(this));
  StartRoutine(AnimClouds(this));
}

// ShowRewards puts up a sign at each place from which on levels start with one thing more.
void UIWinStreakSheep::ShowRewards() {
  std::uint32_t wins = 0;
  for (const auto& step : win_streak->conf().progress) {
    // Signs stand at the running total: steps of 1, 2, 3 and 3 wins put them at places 1, 3, 6 and
    // 9. The sum is taken before the skip below, so a step without a sign still moves the later
    // ones along.
    wins += step.amount_of_wins_before;
    const Place sign = content.Find(Format("cont/place_{0:00}/sign", {wins}));
    if (!sign || step.reward.empty()) continue;
    sign.Show();
    sign["icon"].Draw(UIRewardUtils::GetIcon(step.reward.front(), true), SpriteFit::FitInto);
    sign["check"].Show(wins <= win_streak->GetAmountWins());
  }
}

Vec3 UIWinStreakSheep::TargetPositionSheepForProgress(std::uint32_t progress) const {
  // Wins beyond the last place leave the sheep there: with ten places, 12 wins still give place 9.
  return Vec3(row->nice_looking_pos_sheep[std::min(progress, LastPlace())]);
}

float UIWinStreakSheep::ScrollTargetPositionForProgress(std::uint32_t progress) const {
  return row->nice_looking_progress_scroll[std::min(progress, LastPlace())];
}

void UIWinStreakSheep::CreateSheep() {
  const Place cont = content["cont"];
  // A sheep already in the layout is used; otherwise one is made and given the name that is
  // searched for here.
  sheep = game::FindChildRecursive(cont, "sheep_anim");
  if (!sheep) {
    sheep = Assets::Request("effects/m3/winstreak_sheep/winstreak_sheep_animation_canvas",
                            {.parent = cont, .world_position_stays = false});
    sheep->SetName("sheep_anim");
  }
  sheep->transform.SetLocalScale(Vec3::One() * SHEEP_SCALE);
  sheep->transform.SetLocalPosition(TargetPositionSheepForProgress(cur_step));
}

// AnimSheep jumps forward place by place, but all the way back at once.
Task<void> UIWinStreakSheep::AnimSheep(Ref<UIWinStreakSheep> window) {
  co_await Seconds{0.5f};
  if (!window) co_return;
  const std::uint32_t target = window->win_streak->GetAmountWins();
  if (window->cur_step > target) {
    window->cur_step = target;
    co_await Jump(window, true);
  }
  // The count can go one past the last place. With ten places and 11 wins, a sheep on place 9 gets
  // cur_step 10 and jumps once on the spot, because the position is clamped.
  while (window && window->cur_step <= window->LastPlace() && window->cur_step < target) {
    ++window->cur_step;
    co_await Jump(window, false);
  }
  while (window) {
    const bool is_long = Random::Shared().Range(0, 100) < 50;
    window->sheep->Get<Animator>()->SetTrigger(is_long ? "winstreak_sheep_idle_01_anim"
                                                       : "winstreak_sheep_idle_02_anim");
    co_await Seconds{is_long ? 3.967f : 2};
  }
}

Task<void> UIWinStreakSheep::Jump(Ref<UIWinStreakSheep> window, bool is_back) {
  window->sheep->Get<Animator>()->SetTrigger(is_back ? "winstreak_sheep_jump_back_anim"
                                                     : "winstreak_sheep_jump_forward_anim");
  co_await Seconds{JUMP_SECONDS};
  if (!window) co_return;
  if (is_back) window->ShowWindBack();
  // This only starts the tween, and the scrolling runs beside it for the same 0.85 seconds. The
  // short meadow has no scrolling to wait for, so its pauses include that time: 0.85 + 0.75 = 1.6
  // forward, 0.85 + 1 = 1.85 back.
  window->MoveSheepOnProgress(window->cur_step, MOVE_SECONDS);
  if (window->Scrolls()) {
    co_await ScrollFocusOnProgress(window, window->cur_step, MOVE_SECONDS);
    co_await Seconds{is_back ? 1 : 0.75f};
  } else {
    co_await Seconds{is_back ? 1.85f : 1.6f};
  }
}

void UIWinStreakSheep::MoveSheepOnProgress(std::uint32_t new_progress, float duration) {
  Tweens::Get().MoveLocalTo(*sheep, TargetPositionSheepForProgress(new_progress), duration,
                            {.easing = Easing::QuadraticEaseInOut});
}

Task<void> UIWinStreakSheep::ScrollFocusOnProgress(Ref<UIWinStreakSheep> window, std::uint32_t new_progress,
                                                   float duration) {
  const float start = window->scroll->HorizontalPosition(), end = window->ScrollTargetPositionForProgress(new_progress);
  for (float elapsed = 0; elapsed < duration;) {
    elapsed += Scenes::Get().clock.delta;
    // The clamp makes the last frame land exactly on the end, however far it overshoots the
    // duration.
    const float share = Ease(Easing::QuadraticEaseInOut, std::clamp(elapsed / duration, 0.0f, 1.0f));
    window->scroll->SetHorizontalPosition(std::lerp(start, end, share));
    co_await NextFrame{};
    if (!window) co_return;
  }
}

void UIWinStreakSheep::ShowWindBack() {
  VFX& vfx = VFX::Create("effects/m3/winstreak_sheep/sheep_windback_vfx");
  vfx.Owner().SetParent(&Owner(), Keep::Local);
  vfx.Placement().SetLocalPosition({});
  static const engine::SortingLayer HUD{"HUD"};
  AddRendererSortingOrderRecursive(vfx.Owner(), UI::GetNewSortingOrder() - 599, &HUD);
}

Task<void> UIWinStreakSheep::AnimClouds(Ref<UIWinStreakSheep> window) {
  // The vector own lives in the coroutine's frame, so the reference below stays valid across the
  // waits whichever vector it names. The short meadow's clouds begin afresh at each opening.
  std::vector<Cloud> own = window->Scrolls() ? std::vector<Cloud>() : MakeClouds(*window->row);
  std::vector<Cloud>& clouds = window->Scrolls() ? LastingClouds(*window->row) : own;
  std::vector<SceneObject*> objects;  // they live as long as the window
  // The objects are numbered from 01 and the vector from 0, so clouds[0] moves cloud_01. The
  // layout must have an object for every cloud of the row.
  for (std::size_t i = 1; i <= clouds.size(); ++i)
    objects.push_back(window->content[Format("clouds/cloud_{0:00}", {i})]);
  while (window) {
    for (std::size_t i = 0; i < clouds.size(); ++i)
      objects[i]->transform.SetLocalPosition(Vec3(clouds[i].Drift(Scenes::Get().clock.delta)));
    co_await NextFrame{};
  }
}

}  // namespace game
