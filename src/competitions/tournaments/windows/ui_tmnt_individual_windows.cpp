#include "competitions/tournaments/windows/ui_tmnt_individual_windows.h"

#include "common/l.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "core/text/format.h"
#include "engine/canvas/scroll_view.h"
#include "records/match3/levels.h"
#include "services/haptics.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/continue_button.h"
#include "world/next_level.h"

namespace game {

// The welcome

void UITmntIndividualWelcome::Open(TmntIndividual& tmnt, Mode mode) {
  TmntExtensions::MarkWelcomed(tmnt, tmnt.Hub());
  TmntExtensions::MarkWelcomedForNewbie(tmnt, tmnt.Hub());
  TmntExtensions::MarkRemind(tmnt, tmnt.Hub(), false);
  UI::OpenAsync<UITmntIndividualWelcome>([mode, tmnt = TmntRef(tmnt)](UITmntIndividualWelcome& window) {
    window.tmnt = tmnt;
    window.mode = mode;
  }).Forget();
}

bool UITmntIndividualWelcome::ShowIfNeccessary() {
  return UITmntHelper::TryWelcome<TmntIndividual>([](TmntIndividual& tmnt) { Open(tmnt, Mode::WELCOME); }, true,
                                                  EnumUIAttentionGroup::TMNT_INDIVIDUAL_WELCOME);
}

void UITmntIndividualWelcome::Start() {
  const bool is_welcome = mode == Mode::WELCOME;
  SceneObject& panel = GetChild("assembly_welcome_info_pivot/assembly_welcome_info_anim");
  SceneObject& message = game::GetChild(panel, "top_message_container");
  MakeButton(game::GetChild(panel, "close_btn"), [this] { CloseSelf(); });
  UIExtensions::ChildText(panel, "title/text", L::T("Светский раут"));
  UIExtensions::ChildText(message, "plate_02/text", L::T("Пройди один уровень, чтобы поучаствовать в светском рауте!"));
  UIExtensions::ChildText(panel, "bottom_message_container/text_enter",
                          L::T("Выполняйте цели конкурса, чтобы получить дополнительные награды"));
  game::GetChild(message, "plate_02").SetActive(is_welcome);
  game::GetChild(message, "plate_01").SetActive(!is_welcome);
  for (int medal = 1; medal <= 4; ++medal)
    UIExtensions::ChildText(message,
                            Format("plate_01/medals_container/medal_{0:00}/coin_counter/text_counter", {medal}),
                            std::to_string(tmnt->PredictScore(EnumTmntMedal(medal))));
  UIExtensions::ChildText(
      message, "plate_01/text",
      L::T("Проходите уровни с 1, 2 или 3 раза, чтобы заработать медали и получить ценные награды!"));

  SceneObject& button = game::GetChild(panel, "green_btn");
  UIExtensions::ChildText(button, "image/text", is_welcome ? L::T("Играть") : L::T("Понятно"));
  MakeButton(button, [this, is_welcome] {
    CloseSelf();
    if (is_welcome) UIM3Helper::PlayNextLevel(true);
  });
  game::GetChild(panel, "time_counter").SetActive(is_welcome);
  if (is_welcome) UITmntHelper::SetupTimer(game::GetChild(panel, "time_counter/text"), *tmnt);
}

bool UITmntIndividualWelcome::OnAndroidBack() {
  CloseSelf();
  return true;
}

// The leagues

void UITmntIndividualLeagues::Open(EnumTmntIndividualLeague league) {
  UI::OpenAsync<UITmntIndividualLeagues>([league](UITmntIndividualLeagues& window) {
    window.league_focus = league;
  }).Forget();
}

void UITmntIndividualLeagues::Start() {
  const std::string names[] = {L::T("Дамская"), L::T("Модная"),       L::T("Дворянская"), L::T("Королевская"),
                               L::T("Великая"), L::T("Национальная"), L::T("Мировая")};
  ChildText("title/text", L::T("Ассамблеи"));
  ChildText("message_text",
            L::T("Зарабатывайте очки для того, чтобы перейти в следующую ассамблею и получить больше наград. Вы можете "
                 "вернуться в предыдущую ассамблею, если займете низкое место в конкурсах"));
  for (int i = 0; i < 7; ++i) {
    SceneObject& plate =
        GetChild(Format("scroll_view/viewport/icons/content/plate_{0:00}_anchor/plate_{0:00}_anim", {i + 1}));
    SceneObject& mark = game::GetChild(plate, Format("plate_actual_{0:00}", {i + 1}));
    UIExtensions::ChildText(plate, "text_01", names[i]);
    UIExtensions::ChildText(mark, "text_02", L::T("Ваша ассамблея"));
    if (i == int(league_focus)) mark.SetActive(true);
  }
  GetChild<ScrollView>("scroll_view").SetHorizontalPosition(float(league_focus) / 6);
  const char* const button = "continue_btn_anchor/continue_btn_anim/continue_btn";
  MakeContinueButton(*this, button, [this] { CloseSelf(); });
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
  ChildText("pivot/coins_counter_container/plate/text", Format("+{0}", {score}));
  for (int i = 1; i <= 4; ++i) GetChild(Format("pivot/medal_{0:00}", {i})).SetActive(i == int(medal));
  StartRoutine(CloseSoon());
}

// CloseSoon lets the window stay for a moment once it has come.
Task<void> UITmntIndividualMedalAndScore::CloseSoon() {
  do co_await NextFrame{};
  while (anims->helper->IsBusy());
  co_await Seconds{0.5f};
  CloseSelf();
}

}  // namespace game
