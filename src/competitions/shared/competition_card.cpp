#include "competitions/shared/competition_card.h"

#include "common/l.h"
#include "common/object_tree.h"
#include "common/platform.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"

namespace game {

CompetitionCard::CompetitionCard(UIM3LevelDescription& window, std::string_view name)
    : root(window.GetChild("card_left/" + std::string(name))) {}

SceneObject& CompetitionCard::Part(std::string_view path) const {
  return GetChild(root, "card_anim/card/" + std::string(path));
}

void CompetitionCard::Show(bool show) const {
  if (show)
    UIExtensions::SetActiveWithAnimation(root, true);
  else
    root.SetActive(false);
}

void CompetitionCard::ShowTimer(std::function<std::uint32_t()> seconds_left, std::string end_text) const {
  TimerView& timer = AddComponentOnce<TimerView>(Part("text_timer"));
  timer.format = TimerView::Format::Interval;
  timer.end_time_text = std::move(end_text);
  timer.on_time_run_out = [card = Ref(&root), stays = !timer.end_time_text.empty()] {
    if (card && !stays) card->SetActive(false);
  };
  timer.Init(std::move(seconds_left));
}

void CompetitionCard::ShowStartButton(bool show) const {
  SceneObject& button = Part("start_btn");
  button.SetActive(show);
  UIExtensions::ChildText(button, "image/text", L::T("Начать"));
}

void CompetitionCard::OnClick(std::function<void()> action) const {
  UI::MakeButton(Part("start_btn"), action);
  UI::MakeButton(GetChild(root, "card_anim/card"), std::move(action));
}

void CompetitionCard::OnClickOnline(std::function<void()> action) const {
  OnClick([action = std::move(action), button = &Part("start_btn"), face = &GetChild(root, "card_anim/card")] {
    if (!Platform::InternetIsTurnedOff()) return action();
    UIExtensions::ShowInfoFText(button->IsActiveSelf() ? *button : *face, L::T("Нет подключения к интернету"));
  });
}

}  // namespace game
