/*
 * Drives three windows. The welcome either invites the player to a level, with a running timer, or
 * only explains the rules; the leagues window marks the player's league and scrolls to it; the
 * medal window shows what a level brought and closes by itself. The first two get their parameters
 * in an init callback, the medal through Init, and in each case Start reads them, so they must be
 * there before it runs.
 */
#include "competitions/tournaments/windows/ui_tmnt_individual_windows.h"

#include "common/l.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "core/text/format.h"
#include "engine/canvas/scroll_view.h"
#include "records/match3/levels.h"
#include "services/haptics.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "ui/ui.h"
#include "ui/widgets/continue_button.h"
#include "world/next_level.h"

namespace game {

// The welcome

void UITmntIndividualWelcome::Open(TmntIndividual& tmnt, Mode mode) {
  // The marks are set in both modes, so opening the window for information also counts as being
  // welcomed.
  TmntExtensions::MarkWelcomed(tmnt, tmnt.Hub());
  TmntExtensions::MarkWelcomedForNewbie(tmnt, tmnt.Hub());
  TmntExtensions::MarkRemind(tmnt, tmnt.Hub(), false);
  // The callback and the window use the tournament after Open has returned, so a TmntRef is
  // captured and not the reference parameter.
  UI::OpenAsync<UITmntIndividualWelcome>({.init = [mode, tmnt = TmntRef(tmnt)](UITmntIndividualWelcome& window) {
    window.tmnt = tmnt;
    window.mode = mode;
  }}).Forget();
}

bool UITmntIndividualWelcome::ShowIfNeccessary() {
  return UITmntHelper::TryWelcome<TmntIndividual>([](TmntIndividual& tmnt) { Open(tmnt, Mode::WELCOME); }, true,
                                                  EnumUIAttentionGroup::TMNT_INDIVIDUAL_WELCOME);
}

void UITmntIndividualWelcome::Start() {
  const bool is_welcome = mode == Mode::WELCOME;
  const Place panel = Part("assembly_welcome_info_pivot/assembly_welcome_info_anim");
  const Place message = panel["top_message_container"];
  panel["close_btn"].OnPress([this] { CloseSelf(); });
  panel["title/text"].Write(L::T("Светский раут"));
  message["plate_02/text"].Write(L::T("Пройди один уровень, чтобы поучаствовать в светском рауте!"));
  panel["bottom_message_container/text_enter"].Write(
      L::T("Выполняйте цели конкурса, чтобы получить дополнительные награды"));
  // Exactly one of the plates shows: plate_02 invites to play, plate_01 lists what the medals
  // score.
  message["plate_02"].Show(is_welcome);
  message["plate_01"].Show(!is_welcome);
  // One number serves as both the enum value and the part's name: 2 predicts the score of that
  // medal and writes it into medal_02.
  for (int medal = 1; medal <= 4; ++medal)
    message[Format("plate_01/medals_container/medal_{0:00}/coin_counter/text_counter", {medal})].Write(
        std::to_string(tmnt->PredictScore(EnumTmntMedal(medal))));
  message["plate_01/text"].Write(
      L::T("Проходите уровни с 1, 2 или 3 раза, чтобы заработать медали и получить ценные награды!"));

  const Place button = panel["green_btn"];
  button["image/text"].Write(is_welcome ? L::T("Играть") : L::T("Понятно"));
  button.OnPress([this, is_welcome] {
    CloseSelf();
    if (is_welcome) UIM3Helper::PlayNextLevel(true);
  });
  panel["time_counter"].Show(is_welcome);
  // The counter has just been hidden for INFO, so only a welcome needs the timer.
  if (!is_welcome) return;
  UITmntHelper::SetupTimer(panel["time_counter/text"], *tmnt, [panel, message] {
    message["plate_02/text"].Write(L::T("Конкурс завершен"));
    panel["bottom_message_container"].Hide();
  });
}

bool UITmntIndividualWelcome::OnAndroidBack() {
  CloseSelf();
  return true;
}

// The leagues

void UITmntIndividualLeagues::Open(EnumTmntIndividualLeague league) {
  UI::OpenAsync<UITmntIndividualLeagues>({.init = [league](UITmntIndividualLeagues& window) {
    window.league_focus = league;
  }}).Forget();
}

void UITmntIndividualLeagues::Start() {
  // The order follows the league's number: index 0 goes to plate_01 and index 6 to plate_07. A new
  // league needs a name here, a larger bound in the loop and a new divisor for the scroll
  // position.
  const std::string names[] = {L::T("Дамская"), L::T("Модная"),       L::T("Дворянская"), L::T("Королевская"),
                               L::T("Великая"), L::T("Национальная"), L::T("Мировая")};
  Part("title/text").Write(L::T("Ассамблеи"));
  Part("message_text")
      .Write(
          L::T("Зарабатывайте очки для того, чтобы перейти в следующую ассамблею и получить больше наград. Вы можете "
               "вернуться в предыдущую ассамблею, если займете низкое место в конкурсах"));
  for (int i = 0; i < 7; ++i) {
    const Place plate =
        Part(Format("scroll_view/viewport/icons/content/plate_{0:00}_anchor/plate_{0:00}_anim", {i + 1}));
    const Place mark = plate[Format("plate_actual_{0:00}", {i + 1})];
    plate["text_01"].Write(names[i]);
    mark["text_02"].Write(L::T("Ваша ассамблея"));
    // Marks are only ever shown here, so those of the other leagues have to be hidden beforehand.
    if (i == int(league_focus)) mark.Show();
  }
  // Seven leagues make six steps: league 0 gives 0, league 3 gives 0.5 and league 6 gives 1. The
  // cast to float keeps the division from dropping the fraction.
  Part("scroll_view").As<ScrollView>().SetHorizontalPosition(float(league_focus) / 6);
  const char* const button = "continue_btn_anchor/continue_btn_anim/continue_btn";
  MakeContinueButton(Part(button), [this] { CloseSelf(); });
}

bool UITmntIndividualLeagues::OnAndroidBack() {
  CloseSelf();
  return true;
}

// The medal

const WindowClass* UITmntIndividualMedalAndScore::SelectType(const M3ConfLevel& level) {
  switch (level.difficulty) {
    case M3LevelOfDifficulty::VeryHard: return &WindowClass::Named("UITmntIndividualMedalAndScoreVeryHard");
    case M3LevelOfDifficulty::Hard: return &WindowClass::Named("UITmntIndividualMedalAndScoreHard");
    default: return &WindowClass::Named("UITmntIndividualMedalAndScoreNormal");
  }
}

void UITmntIndividualMedalAndScore::Init(EnumTmntMedal its_medal, std::uint32_t its_score) {
  medal = its_medal;
  score = its_score;
}

void UITmntIndividualMedalAndScore::Start() {
  Haptics::Vibrate(EnumVibration::UITmntIndividualMedalAndScore);
  Part("pivot/coins_counter_container/plate/text").Write(Format("+{0}", {score}));
  // A medal outside 1 to 4, such as the zero it starts with, hides all four pictures.
  for (int i = 1; i <= 4; ++i) Part(Format("pivot/medal_{0:00}", {i})).Show(i == int(medal));
  StartRoutine(CloseSoon());
}

// CloseSoon lets the window stay for a moment once it has come.
Task<void> UITmntIndividualMedalAndScore::CloseSoon() {
  // Waits a frame before the first check, so that an appearance which has not yet begun isn't
  // taken for one that is over. Half a second is added after it ends.
  do co_await NextFrame{};
  while (anims->helper->IsBusy());
  co_await Seconds{0.5f};
  CloseSelf();
}

}  // namespace game
