/*
 * Sets up a league window. SetupLeague has to run first, because it sets the panel in which both
 * buttons are then looked up.
 */
#include "competitions/tournaments/windows/ui_tmnt_bugz.h"

#include "common/l.h"
#include "competitions/tournaments/windows/ui_tmnt_welcomes.h"

namespace game {

void UITmntBugz::Start() {
  SetupLeague("garden_walk_list_anchor/garden_walk_list_anim", L::T("Прогулка в саду"));
  Panel()["close_btn"].OnPress([this] { CloseSelf(); });
  Panel()["info_btn"].OnPress([this] { UITmntBugzWelcome::Open(tmnt(), UITmntBugzWelcome::Mode::INFO); });
}

}  // namespace game
