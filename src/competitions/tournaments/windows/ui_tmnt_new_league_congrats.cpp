/*
 * Looks through the hub's places for a finished individual tournament that moved the player to
 * another league, works out which one it is, and opens a window for it. A limit kept per
 * tournament id and the last league told of decide whether anything opens. Open hands the league
 * and the promotion to the window through its init callback, and Start turns them into texts and
 * an icon.
 */
#include "competitions/tournaments/windows/ui_tmnt_new_league_congrats.h"

#include <utility>

#include "common/g.h"
#include "common/l.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/continue_button.h"

namespace game {

bool UITmntNewLeagueCongrats::ShowIfNeccessary(const TmntHub& hub) {
  for (const auto& any : hub.places) {
    const auto* const place = dynamic_cast<const TmntPlaceIndividual*>(any.get());
    if (!place || place->info.status != EnumTmntStatus::Finished || place->promotion == EnumTmntPromotion::None)
      continue;
    // This both tests and spends the limit for the tournament's id, so it has to follow the checks
    // above: a place passed over there must not use up its congratulation.
    if (!G::self->limits->IncIfNotMax({EnumLimit::tmnt_league_congratulated, place->info.id}, G::time_stamp()))
      continue;
    // None is ruled out above, so a place in league 2 gives 3 for Up and 1 otherwise.
    const auto league =
        EnumTmntIndividualLeague(int(place->league) + (place->promotion == EnumTmntPromotion::Up ? 1 : -1));
    // For the same league twice in a row no window opens, yet true is returned and the search
    // ends.
    if (std::exchange(last_congratulated_league, league) != league) {
      UI::NeedSendStats();
      Open(league, place->promotion);
    }
    return true;
  }
  return false;
}

void UITmntNewLeagueCongrats::Open(EnumTmntIndividualLeague new_league, EnumTmntPromotion promotion) {
  UI::OpenAsync<UITmntNewLeagueCongrats>({.init = [=](UITmntNewLeagueCongrats& window) {
    window.new_league = new_league;
    window.promotion = promotion;
  }}).Forget();
}

void UITmntNewLeagueCongrats::Start() {
  const bool is_up = promotion == EnumTmntPromotion::Up;
  const char* const button = "continue_btn_anchor/continue_btn_anim/continue_btn";
  MakeContinueButton(Part(button), [this] { CloseSelf(); });
  Part("title").Write(is_up ? L::T("Поздравляем!") : L::T("Добро пожаловать!"));
  Part("assembly_name").Write(L::T("{0}!", {UITmntHelper::GetLeagueName(new_league)}));
  Part("message/message")
      .Write(is_up ? L::T("Вы перешли в следующую ассамблею. В новых конкурсах награда будет еще больше!")
                   : L::T("Рады снова видесь вас в знакомой ассамблее. Займите призовое место в следующем конкурсе, "
                          "чтобы вернуться в ассамблею выше"));
  UIExtensions::SelectBoxSprite(Part("assembly_icons"), int(new_league));
}

}  // namespace game
