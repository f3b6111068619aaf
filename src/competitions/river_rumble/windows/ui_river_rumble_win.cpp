/*
 * Fills the victory window from the contest's last step: how many others won, the player's share
 * of the gold, and pictures of opponents. Start closes the window at once if there is no contest,
 * proto or step to read, and SetOpponents relies on that check.
 */
#include "competitions/river_rumble/windows/ui_river_rumble_win.h"

#include <algorithm>

#include "common/l.h"
#include "competitions/river_rumble/river_rumble.h"
#include "competitions/river_rumble/river_rumble_helper.h"
#include "competitions/river_rumble/windows/ui_river_rumble_player.h"
#include "core/text/format.h"
#include "ui/ui_extensions.h"
#include "world/characters/avatars/avatars.h"

namespace game {

void UIRiverRumbleWin::Start() {
  const ProtoRiverRumble* const proto = rr ? rr->FindProto() : nullptr;
  if (!proto || rr->steps.empty()) return CloseSelf();
  const std::string panel = UIRiverRumbleHelper::PANEL;
  const std::uint32_t others = rr->steps.back().count_players;
  Part(panel + "title/text").Write(L::T("Вы победили!"));
  const Place description = Part(panel + "description");
  description.Show(others != 0);
  // One opponent has a wording of its own; with none the description is hidden above.
  description.Write(
      Format(others == 1 ? proto->ui_win_opponent_description() : proto->ui_win_opponents_description(), {others}));
  Part(panel + "reward_widget/amount").Write(UIExtensions::FmtCoins(rr->GetRewardShare()));
  SetOpponents(others);
  Part(panel + "green_btn/image/text").Write(L::T("Нажмите для продолжения /note on a button"));
  Part(panel + "green_btn").OnPress([this] { CloseSelf(); });
  Part("character_icon").Show();
  UIExtensions::SetAvatar(Part("texture_render/pivot"), GetAvatarSpec());
}

// SetOpponents shows as many opponents as there is room for, and the number of the others.
void UIRiverRumbleWin::SetOpponents(std::uint32_t count) {
  static const std::vector<RiverRumbleParticipant> NOBODY;
  // The winners of the final level: a target of 7 reads steps[6], so steps must reach that far.
  // NOBODY is static because players refers to it.
  const auto& players = rr->target_progress > 0 ? rr->steps[rr->target_progress - 1].win_players : NOBODY;
  const Place views = Part(std::string(UIRiverRumbleHelper::PANEL) + "opponents");
  SetActiveAllChildren(views, false);
  // With six children there is room for five: eight opponents give five pictures and "+3". The
  // subtraction needs at least one child.
  const auto room = std::uint32_t(views->ChildCount() - 1);  // the last is for the number
  for (std::uint32_t i = 0; i < std::min(count, room) && !players.empty(); ++i) {
    views->Child(int(i)).SetActive(true);
    // When fewer winners are listed than counted, the last one is repeated: four opponents and two
    // records show records 0, 1, 1, 1.
    AsComponent<UIRiverRumblePlayer>(views->Child(int(i))).Init(players[std::min<std::size_t>(i, players.size() - 1)]);
  }
  if (count <= room) return;
  const Place others = views["others"];
  others.Show();
  others.WriteInside(Format("+{0}", {count - room}));
}

}  // namespace game
