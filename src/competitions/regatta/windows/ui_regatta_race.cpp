/*
 * Animates the lanes from the rating the player saw last to the newest one. Init fills the lanes
 * with the old scores; SetRating then hands the widgets their new items and starts PlayChanges
 * unless it is already running. What is left to play is read from the widgets themselves: a boat
 * has to sail while its last_seen_score differs from its item's score. A first place with the
 * required score goes to PlayWin and sets round_finished_, after which PlayChanges does nothing
 * more.
 */
#include "competitions/regatta/windows/ui_regatta_race.h"

#include <algorithm>

#include "common/l.h"
#include "common/object_tree.h"
#include "common/platform.h"
#include "competitions/regatta/regatta_hub.h"
#include "ui/motion/ui_routines.h"
#include "ui/windows/input_lock.h"

namespace game {
namespace {

constexpr float REWARD_SHOWS_FOR = 5;

}  // namespace

void UIRegattaRace::Init(Regatta& its_regatta, std::vector<Widget> its_widgets, Callbacks its_callbacks) {
  regatta = &its_regatta;
  widgets = std::move(its_widgets);
  callbacks = std::move(its_callbacks);
  // Comes last, since it already uses the regatta's stage, the lanes and the callbacks.
  ShowLastSeen(LastSeenRating());
}

const ConfRoyalRegattaStage& UIRegattaRace::stage() const {
  return regatta->GetCurrentStage();
}

// The rating that the player saw last. The leader has a lane, whoever else does without one.

RegattaRating UIRegattaRace::LastSeenRating() const {
  // Participants the player has not seen yet join with a score of 0, so their boats have the whole
  // way to sail once SetRating brings the real score.
  RegattaRating seen = regatta->GetLastSeenScores();
  for (const RegattaRatingItem& item : regatta->rating) {
    if (std::ranges::count(seen, item.player_id, &RegattaRatingItem::player_id)) continue;
    seen.push_back(item);
    seen.back().score = 0;
  }
  // With 5 lanes and the leader at index 6, items 4 and 6 change places; the items before index 4
  // keep their lanes.
  const auto leader = std::ranges::find(seen, 1, &RegattaRatingItem::place);
  if (leader != seen.end() && leader - seen.begin() >= std::ssize(widgets))
    std::iter_swap(leader, seen.begin() + std::ssize(widgets) - 1);
  return seen;
}

// All others are at least a level short of the finish when the round has been won.
void UIRegattaRace::ShowLastSeen(const RegattaRating& items) {
  const std::uint32_t required = stage().required_score;
  const RegattaRatingItem* const winner = FindRatingWinner(items, required);
  for (std::size_t i = 0; i < widgets.size(); ++i) {
    // Lanes up to the stage's limit stay active even when nobody sails in them: with 5 allowed and
    // 3 items, widgets 3 and 4 are active but get Show(false).
    widgets[i]->Owner().SetActive(i < std::max<std::size_t>(stage().max_participants, items.size()));
    widgets[i]->Show(i < items.size());
    if (i >= items.size()) continue;
    // Several may have reached the required score. If it is 10, a loser with 10 is drawn at 9.
    const bool has_lost = winner && winner->player_id != items[i].player_id;
    InitWidget(items[i], *widgets[i], has_lost ? required - 1 : NO_LIMIT);
    active_widgets.push_back(widgets[i]);
  }
  callbacks.UpdateTexts();
}

// Sets a lane up without sailing. It also serves a taken lane that passes to a new leader.
void UIRegattaRace::InitWidget(const RegattaRatingItem& item, UIRegattaPlayerWidget& widget,
                               std::uint32_t score_limit) {
  const bool is_me = item.player_id == regatta->Hub().player_id_getter();
  const std::uint32_t score = std::min(item.score, score_limit);
  widget.Show(true);
  widget.UpdatePlayerInfo(item, is_me);
  // A score of 0 has no plate, except the player's own while the internet is off.
  widget.boat_behaviour->ShowScorePlate(score != 0 || (is_me && Platform::InternetIsTurnedOff()));
  widget.SetScore(score, stage().required_score);
  widget.last_seen_place = item.place;
  UIRegattaRewardBubble& reward = *widget.reward_bubble;
  // The effect plays on being switched on, so it must be off before a win.
  if (reward.reward_vfx) reward.reward_vfx->SetActive(false);
  reward.SetClickHandler(callbacks.ShowReward);
  widget.StartRoutine(widget.UpdateFirstPlaceFlag(false));
  if (!reward.reward_claim_animator) return;
  reward.reward_claim_animator->Owner().SetActive(false);
  reward.reward_claim_btn.OnPress(callbacks.LeaveRound);
  reward.reward_claim_btn["image/text"].Write(L::T("Забрать"));
}

// The present rating

UIRegattaPlayerWidget* UIRegattaRace::GetWidgetOrCreate(const RegattaRatingItem& item) {
  for (const Widget& widget : active_widgets)
    if (widget->item.player_id == item.player_id) return widget.Get();
  const bool is_full = active_widgets.size() >= widgets.size();
  // When all lanes are taken, only first place still gets one: the last, whose participant is then
  // no longer shown. For the others SetRating skips the nullptr.
  if (is_full && item.place != 1) return nullptr;
  const Widget& free = is_full ? widgets.back() : widgets[active_widgets.size()];
  // The boat starts at the score last seen; the new score follows in SetRating, and the difference
  // is what it sails.
  RegattaRatingItem before = item;
  before.score = regatta->GetParticipantLastSeenScore(item.player_id);
  InitWidget(before, *free);
  if (!is_full) active_widgets.push_back(free);
  return free.Get();
}

void UIRegattaRace::SetRating(const RegattaRating& rating) {
  for (const RegattaRatingItem& item : rating)
    if (UIRegattaPlayerWidget* const widget = GetWidgetOrCreate(item))
      widget->UpdatePlayerInfo(item, item.player_id == regatta->Hub().player_id_getter());
  // Must follow the loop, because GetWidgetOrCreate still reads the old scores there.
  regatta->SetLastSeenScores(rating);
  regatta->UpdateLastSeenPlace();
  if (race.IsRunning()) return;  // it goes on with these
  if (FindWinner() || !GetWidgetsWithNewProgress().empty()) {
    race = StartRoutine(PlayChanges());
  } else {
    callbacks.UpdateTexts();
    if (regatta->IsFinishedOrTimeout()) StartRoutine(UpdateFirstPlaceFlags(true));
    PresentStageRewardIfNecessary();
  }
}

UIRegattaPlayerWidget* UIRegattaRace::FindWinner() const {
  for (const Widget& widget : active_widgets)
    if (widget->item.place == 1 && widget->item.score >= stage().required_score) return widget.Get();
  return nullptr;
}

// Scores are compared after the limit is applied. With a limit of 9, a boat drawn at 9 whose item
// has 10 stays, while one drawn at 7 sails to 9.
std::vector<UIRegattaRace::Move> UIRegattaRace::GetWidgetsWithNewProgress(std::uint32_t score_limit) const {
  std::vector<Move> moving;
  for (const Widget& widget : active_widgets)
    if (const std::uint32_t score = std::min(widget->item.score, score_limit); score != widget->last_seen_score)
      moving.push_back({widget, score});
  return moving;
}

// Goes by the places from before the change, which stay until UpdateLastSeenPlaces; on equal
// places the first widget counts.
std::uint32_t UIRegattaRace::GetPrevLeaderId() const {
  const auto leader =
      std::ranges::min_element(active_widgets, {}, [](const Widget& widget) { return widget->last_seen_place; });
  return leader == active_widgets.end() ? 0 : (*leader)->item.player_id;
}

std::uint32_t UIRegattaRace::GetCurrentLeaderId() const {
  const auto leader =
      std::ranges::min_element(active_widgets, {}, [](const Widget& widget) { return widget->item.place; });
  return leader == active_widgets.end() ? 0 : (*leader)->item.player_id;
}

// Another rating may come while the boats sail.
Task<void> UIRegattaRace::PlayChanges() {
  const InputLock lock;
  // Each turn reads the widgets afresh, so a rating stored by SetRating during an animation is
  // played next. To end without a winner, the loop needs every last_seen_score to have caught up
  // with its item.
  while (!round_finished_) {
    callbacks.UpdateTexts();
    if (const Widget winner = FindWinner()) {
      round_finished_ = true;
      co_await PlayWin(winner);
    } else if (GetWidgetsWithNewProgress().empty()) {
      co_return;
    } else {
      co_await PlayProgress();
    }
  }
}

Task<void> UIRegattaRace::PlayWin(Widget winner) {
  co_await UpdateFirstPlaceFlags(true);
  co_await winner->PlayWinAnim(winner->item.score, stage().required_score);
  // Collected after the winner's animation, so scores that came meanwhile count too. The winner is
  // taken out, since under the limit its own 10 would become 9 and send it back.
  auto others = GetWidgetsWithNewProgress(stage().required_score - 1);
  std::erase_if(others, [&winner](const Move& move) { return move.widget == winner; });
  auto sailing = SailAll(std::move(others));
  co_await std::move(sailing);
  UpdateLastSeenPlaces();
}

Task<void> UIRegattaRace::PlayProgress() {
  // Asked before UpdateLastSeenPlaces, which makes the old and new places equal.
  const bool changes_leader = GetPrevLeaderId() != GetCurrentLeaderId();
  if (changes_leader) co_await UpdateFirstPlaceFlags(true);
  auto sailing = SailAll(GetWidgetsWithNewProgress());
  co_await std::move(sailing);
  UpdateLastSeenPlaces();
  const bool has_ended = regatta->IsFinishedOrTimeout();
  if (has_ended || changes_leader) co_await UpdateFirstPlaceFlags(has_ended);
  PresentStageRewardIfNecessary();
}

Task<void> UIRegattaRace::SailAll(std::vector<Move> moving) {
  UICoroutineParalAll boats(*this);
  for (const Move& move : moving)
    boats.Add(
        [move, required = stage().required_score] { return move.widget->PlayScoreChangedAnim(move.score, required); });
  auto all = boats.Run();
  co_await std::move(all);
}

Task<void> UIRegattaRace::UpdateFirstPlaceFlags(bool force_hide) {
  // Loops over a copy, as SetRating may add to active_widgets during a wait and invalidate the
  // iterators.
  for (const Widget& widget : std::vector(active_widgets)) co_await widget->UpdateFirstPlaceFlag(force_hide);
}

void UIRegattaRace::UpdateLastSeenPlaces() {
  for (const Widget& widget : active_widgets) widget->last_seen_place = widget->item.place;
}

// PresentStageRewardIfNecessary shows the reward once in a round, above the leader's box.
void UIRegattaRace::PresentStageRewardIfNecessary() {
  for (const Widget& widget : active_widgets) {
    if (regatta->IsStageRewardPresented() || !widget->reward_bubble->reward_box->IsActiveSelf()) continue;
    regatta->SetStageRewardPresented();
    StartRoutine(PresentStageReward(widget));
  }
}

Task<void> UIRegattaRace::PresentStageReward(Widget widget) {
  const Ref<Button> gift = widget->reward_bubble->gift_btn;
  gift->interactable = false;
  callbacks.PresentReward(widget->reward_bubble->GetTopCenter());
  co_await Seconds{REWARD_SHOWS_FOR};
  callbacks.CloseReward();
  // The button may have gone during the wait.
  if (gift) gift->interactable = true;
}

}  // namespace game
