#include "competitions/derby/windows/ui_race_main_screen.h"

#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "common/survive_failure.h"
#include "competitions/derby/derby_helper.h"
#include "competitions/derby/derby_hub.h"
#include "competitions/shared/no_connection_bubble.h"
#include "competitions/tournaments/windows/ui_tmnt_reward_congrats.h"
#include "core/text/format.h"
#include "match3/mode/start/level_start_window.h"
#include "progression/rewards/conditional_rewards.h"
#include "save/game_data.h"
#include "ui/dialogs/ui_guide.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/players/ui_helper.h"
#include "ui/rewards/item_pictures.h"
#include "ui/rewards/ui_conditional_reward.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"
#include "world/next_level.h"

namespace game {
namespace {

void ShowWonReward(std::uint32_t place, const SettledItems& rewards, std::uint32_t derby_id) {
  const auto show_extra = [derby_id] {
    const auto extra = G::self->conditional_rewards->TryDequeueActivityAppliedReward(EnumActivityType::Derby, derby_id);
    if (extra) UIConditionalReward::Open(*extra, {});
  };
  if (rewards.empty()) return show_extra();
  const std::string message = L::T("Место {0} в конкурсе \"{1}\"!", {place, L::T("Скачки")});
  UITmntRewardCongrats::Open(message, rewards, UITmntRewardCongrats::LockboxMode(place), show_extra, place == 2 ? 2 : 0)
      .Forget();
}

}  // namespace

void UIRaceMainScreenWinter22::Start() {
  additional_avatars = UIHelper::GetAdditionalAvatars();
  controller.emplace(*G::self->derby_hub, G::self->game_data->PLAYER_ID());
  avatar_retriever.GetAvatarProto = [this](EnumPlayerAvatar avatar) {
    return FindAvatarProto(additional_avatars, avatar);
  };
  avatar_retriever.OnAvatarRetrieved = [window = Ref(this)](const RaceAvatarRetriever::AvatarInfo& info) {
    if (window) window->OnAvatarRetrieved(info);
  };
  Part("panel/close_btn").OnPress([this] { CloseSelf(); });
  Part("panel/info_btn").OnPress([this] {
    ShowGuide([window = Ref(this)] {
      if (window && window->controller->NeedShowGuide()) window->controller->MarkGuideShown();
    });
  });
  Part("panel/play_btn").OnPress([this] { OnPlay(); });
  InitRows();
  ShowRace();
}

void UIRaceMainScreenWinter22::InitRows() {
  for (std::size_t i = 0; i < rows.size(); ++i) {
    TopEntry& entry = rows[i];
    const Place row = Part(Format("panel/rows/row_{0:00}", {i + 1}));
    entry.credentials = &row["credentials"].As<UIRaceParticipantCredentialsView>();
    entry.progress = &row["track/progress"].As<UIRaceParticipantProgressView>();
    entry.result = &row["result"].As<UIRaceParticipantResultView>();
    entry.credentials->SetState(false);
    entry.progress->SetState(false);
    entry.progress->OnProgressShown = [this, &entry](std::uint32_t score) {
      OnParticipantProgressShown(entry.id, score);
    };
    entry.result->Init([this, &entry] { OnRewardPreview(entry.id); }, [this] { CloseSelf(); });
  }
}

UIRaceMainScreenWinter22::TopEntry* UIRaceMainScreenWinter22::FindTopEntry(std::uint32_t participant_id) {
  const auto found = std::ranges::find(rows, participant_id, &TopEntry::id);
  return found == rows.end() || participant_id == 0 ? nullptr : &*found;
}

void UIRaceMainScreenWinter22::ShowRace() {
  if (!controller->RetrieveInfo()) return CloseSelf();
  SetupView();
  opening.Stop();
  opening = StartRoutine(AfterOpening(this));
}

// First look of the window

void UIRaceMainScreenWinter22::SetupView() {
  const RaceDisplayingInfo& info = controller->race_info;
  Part("panel/title/text").Write(L::T("Скачки"));
  Part("panel/play_btn/image/text").Write(L::T("Играть"));
  Part("panel/description").Write(GetDescriptionText());
  Part("panel/play_btn").Show(info.status == EnumRaceDisplayingStatus::running);
  SetupTimer();
  const std::size_t count = std::min(info.participants.size(), rows.size());
  for (std::size_t i = 0; i < count; ++i) SetupParticipant(rows[i], info.participants[i]);
}

void UIRaceMainScreenWinter22::SetupTimer() {
  const Place plate = Part("panel/timer");
  plate.Show(controller->GetDerbyTimeLeft() != 0);
  if (!plate->IsActiveSelf()) return;
  auto& timer = AddComponentOnce<TimerView>(plate["text"]);
  timer.format = TimerView::Format::Interval;
  timer.Init([this] { return controller->GetDerbyTimeLeft(); });
  timer.on_time_run_out = [this] {
    opening.Stop();
    opening = StartRoutine(AwaitTheEnd(this));
  };
}

// Who has won is known with the servers' next answer. They may also have prolonged the race.
Task<void> UIRaceMainScreenWinter22::AwaitTheEnd(Ref<UIRaceMainScreenWinter22> window) {
  window->SetupTimer();
  window->Part("panel/play_btn").Hide();
  window->Part("panel/description").Write(L::T("Конкурс завершен"));
  SurviveFailure(G::self->derby_hub->Sync()).Forget();
  const auto is_counted = [&controller = *window->controller] {
    return !controller.RetrieveInfo() || controller.race_info.status != EnumRaceDisplayingStatus::running;
  };
  while (!is_counted() && window->controller->GetDerbyTimeLeft() == 0) co_await Seconds{1};
  window->ShowRace();
}

std::string UIRaceMainScreenWinter22::GetDescriptionText() const {
  const RaceDisplayingInfo& info = controller->race_info;
  using enum EnumRaceDisplayingStatus;
  if (controller->HasInternet() && info.status == loose) return L::T("Скачки завершены! Удачи в следующий раз!");
  constexpr const char* VICTORY = "Поздравляем! Вы заняли {0} место и выиграли награду!";
  if (controller->HasInternet() && info.status == won) return L::P(VICTORY, VICTORY, info.FindPlayerInfo().place);
  constexpr const char* TASK = "Пройдите {0} уровней раньше других, чтобы получить ценные награды!";
  return L::P(TASK, TASK, info.target_score);
}

void UIRaceMainScreenWinter22::SetupParticipant(TopEntry& entry, const Participant& participant) {
  const RaceDisplayingInfo& info = controller->race_info;
  const bool is_online = controller->HasInternet(), is_paid = !participant.rewards.empty();
  const std::uint32_t score = participant.score.shown_score;
  const bool is_finished = score >= info.target_score && is_online;
  entry.id = participant.participant_id;
  avatar_retriever.Retrieve(entry.id, participant.avatar, participant.frame);
  entry.credentials->SetupName(info.IsPlayer(entry.id) ? L::T("Вы") : participant.name);

  entry.result->SetupPlace(participant.place, is_paid);
  if (is_finished && is_paid)
    entry.result->AnimateRewardUnlocked();
  else
    entry.result->AnimateRewardLocked();

  SetFinished(entry, is_finished);
  if (is_finished) return;
  entry.progress->SetupProgress(score, info.target_score);
  entry.progress->SetScorePlateConnected(is_online);
  if (score == 0 && is_online)
    entry.progress->AnimateScorePlateLocked();
  else
    entry.progress->AnimateScorePlateUnlocked();
}

void UIRaceMainScreenWinter22::SetFinished(TopEntry& entry, bool is_finished) {
  entry.progress->SetState(!is_finished);
  entry.result->ShowHorse(is_finished);
}

void UIRaceMainScreenWinter22::OnAvatarRetrieved(const RaceAvatarRetriever::AvatarInfo& info) {
  if (TopEntry* entry = FindTopEntry(info.player_id)) entry->credentials->SetupAvatar(info);
}

// The race of the horses

Task<void> UIRaceMainScreenWinter22::AfterOpening(Ref<UIRaceMainScreenWinter22> window) {
  do co_await NextFrame{};
  while (window->anims->helper->IsBusy());
  if (window->controller->NeedShowGuide()) co_await Seconds{1};  // the player sees what it will explain
  const auto is_top = [window] { return UI::IsTop(*window); };   // or asks for it, and has read it then
  co_await Until{is_top};
  if (!window->controller->NeedShowGuide()) co_return window->OnFinallyOpened();
  window->ShowGuide([window] {
    if (!window) return;
    window->controller->MarkGuideShown();
    window->OnFinallyOpened();
  });
}

void UIRaceMainScreenWinter22::ShowGuide(std::function<void()> on_close) {
  const auto init = [on_close = std::move(on_close)](UIGuide& guide) {
    if (on_close) guide.AddCloseCb(on_close);
  };
  UI::OpenAsync<UIGuide>(WindowClass::Named("UIRaceMainGuide"), {.init = init}).Forget();
}

void UIRaceMainScreenWinter22::OnFinallyOpened() {
  if (controller->HasInternet()) return ShowProgress();
  ShowNoConnectionBubble(rows[0].progress->ScorePlate(),
                         L::T("Проверьте соединение с Интернетом!\nБез Интернета вы не увидите прогресс соперников, "
                              "а также не сможете завершить скачки и получить награду!"),
                         [window = Ref(this)] {
                           if (window) window->ShowProgress();
                         });
}

void UIRaceMainScreenWinter22::ShowProgress() {
  const RaceDisplayingInfo info = controller->race_info;
  for (const Participant& one : info.participants) {
    TopEntry* const entry = FindTopEntry(one.participant_id);
    if (entry && (controller->HasInternet() || info.IsPlayer(one.participant_id)))
      entry->progress->AnimateProgress(one.score.shown_score, one.score.score_to_show, info.target_score);
  }
}

void UIRaceMainScreenWinter22::OnParticipantProgressShown(std::uint32_t participant_id, std::uint32_t score) {
  controller->UpdateParticipantScore(participant_id, score);
  if (score < controller->race_info.target_score || !controller->HasInternet()) return;
  TopEntry& entry = *FindTopEntry(participant_id);
  SetFinished(entry, true);
  if (!controller->race_info.FindParticipantInfo(participant_id).rewards.empty()) entry.result->AnimateRewardNew();
}

// Buttons

// OnPlay has nothing to begin over a level's start window.
void UIRaceMainScreenWinter22::OnPlay() {
  if (!UI::Exists<LevelStartWindow>()) UIM3Helper::PlayNextLevel(false);
  CloseSelf();
}

void UIRaceMainScreenWinter22::OnRewardPreview(std::uint32_t participant_id) {
  TopEntry* const entry = FindTopEntry(participant_id);
  if (!entry) return;
  const Participant participant = controller->race_info.FindParticipantInfo(participant_id);
  if (participant.rewards.empty()) return;
  const auto rewards =
      UIDerbyHelper::TryAddConditionalRewards(participant.GetRewardsAsItemsAmount(), participant.place);
  if (rewards.empty()) return;
  UIExtensions::DisplayRewardsHint(Part("panel/reward_tooltip"), entry->result->Gift(), rewards, true);
}

bool UIRaceMainScreenWinter22::OnAndroidBack() {
  CloseSelf();
  return true;
}

// The end of the race

void UIRaceMainScreenWinter22::OnClose() {
  UIWindowBase::OnClose();
  SummarizeRace();
}

void UIRaceMainScreenWinter22::SummarizeRace() {
  if (!controller || !controller->HasInternet()) return;
  switch (controller->race_info.status) {
    case EnumRaceDisplayingStatus::won: return ShowReward();
    case EnumRaceDisplayingStatus::loose:
    case EnumRaceDisplayingStatus::ended: controller->FinishRace(); return;
    default: return;
  }
}

void UIRaceMainScreenWinter22::ShowReward() {
  const std::uint32_t derby_id = G::self->derby_hub->available ? G::self->derby_hub->available->Info.derby_id : 0;
  ShowWonReward(controller->race_info.FindPlayerInfo().place, controller->FinishRace(), derby_id);
}

void UIRaceMainScreenWinter22::OnRelease() {
  RaceAvatarRetriever::Release();
  UIWindowBase::OnRelease();
}

}  // namespace game
