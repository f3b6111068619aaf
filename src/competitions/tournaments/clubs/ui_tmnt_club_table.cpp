/*
 * Builds the rows of the club and member tables for the windows that derive from it. A list goes
 * through SetupList once; ShowClubs or ShowMembers then clears the old rows, clones a template for
 * each entry and returns the rows with the index of the player's own. That result can go to
 * ShowChange, which plays the move from the place last seen. The order of the entries is taken as
 * the ranking.
 */
#include "competitions/tournaments/clubs/ui_tmnt_club_table.h"

#include "clubs/club_windows.h"
#include "clubs/clubs_hub.h"
#include "common/g.h"
#include "competitions/shared/place_change.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "engine/canvas/label.h"
#include "progression/inventory/available_items.h"
#include "ui/place.h"

namespace game {
namespace {

// These name the two row templates inside the list, and Clear recognises them by the same names.
constexpr const char *OTHERS = "bubble_01", *MINE = "bubble_02";

Place RowsOf(ScrollView& list) {
  return list.content->Owner();
}

}  // namespace

void UITmntClubTable::SetupList(ScrollView& list) {
  for (const char* tpl : {OTHERS, MINE}) RowsOf(list)[tpl].Hide();
  // The list stays hidden until Clear activates it for the first real rows.
  list.Owner().SetActive(false);
}

SceneObject& UITmntClubTable::Clear(ScrollView& list) {
  const Place rows = RowsOf(list);
  // The index moves on after each Destroy, so the loop relies on a destroyed child keeping its
  // position until later.
  for (int i = 0; i < rows->ChildCount(); ++i) {
    SceneObject& row = rows->Child(i);
    if (row.Name() == OTHERS || row.Name() == MINE) continue;
    // Switched off first, so the old row vanishes at once even if its destruction is delayed.
    row.SetActive(false);
    row.Destroy();
  }
  list.Owner().SetActive(true);
  return rows;
}

UITmntClubTable::Rows UITmntClubTable::ShowClubs(ScrollView& list, const Clubs& clubs) {
  const Place all = Clear(list);
  Rows made;
  for (const TmntRatingsClubsItem& club : clubs) {
    // The rows made so far give a zero-based place. The first club has place 0 and shows 1, and
    // the conditional reward also takes the number counted from 1.
    const auto place = std::int32_t(made.rows.size());
    const bool is_mine = club.club_id == MyClub();
    if (is_mine) made.mine = place;
    const Place row = *made.rows.emplace_back(&AddRow(all[is_mine ? MINE : OTHERS]));
    const Place plate = row["plate"];
    // The id is copied, since the press may come after the ratings have been replaced.
    row.OnPress([this, id = club.club_id] { OpenClub(id); });
    SetFlag(plate["flag_container/placeholder_148x187"], club.club_flag);
    plate["club_name"].Write(Label::Literal(club.club_name));
    plate["counter_container_01/plate/text"].Write(std::to_string(place + 1));
    plate["counter_container_02/plate/text"].Write(std::to_string(club.score));
    FillGift(plate["box_container"], place, SeparateAvailableItems(club.reward));
    UITmntHelper::ShowTopPlaceMark(row, place, "plate");
    UITmntHelper::SetupConditionalReward(tournament->Info().type, row, std::uint32_t(place) + 1);
  }
  return made;
}

UITmntClubTable::Rows UITmntClubTable::ShowMembers(ScrollView& list, const Members& members) {
  const Place all = Clear(list);
  Rows made;
  for (const TmntRatingsClubsTeamMember& member : members) {
    const auto place = std::int32_t(made.rows.size());
    const bool is_me = IsMe(member.player_id);
    if (is_me) made.mine = place;
    SceneObject& row = *made.rows.emplace_back(&AddRow(all[is_me ? MINE : OTHERS]));
    // Copies the member into the common item type, so that FillPlayerRow can draw it; only the id,
    // name and score are filled in.
    TmntRatingsCommonItem player;
    player.player_id = member.player_id;
    player.name = member.name;
    player.score = member.score;
    FillPlayerRow(row, place, player);
  }
  return made;
}

void UITmntClubTable::ShowChange(ScrollView& list, const Rows& rows, EnumLimit last_seen, std::size_t least_rows) {
  // A mine of -1 means the player has no row. Tables with fewer than least_rows rows are skipped
  // too; the chest window passes 1.
  if (rows.mine == -1 || rows.rows.size() < least_rows) return;
  // The remembered place is keyed by the tournament's id as well, so tournaments do not overwrite
  // each other's.
  PlaceChange(*this, list, {last_seen, tournament->Info().id}).Show(rows.rows, rows.mine);
}

std::uint32_t UITmntClubTable::MyClub() {
  const auto& club = G::self->clubs_hub->last_club;
  // 0 stands for no club; callers compare it with the ids in the table.
  return club ? club->id : 0;
}

void UITmntClubTable::OpenClub(std::uint32_t club_id) {
  OpenClubPage(*this, club_id);
}

}  // namespace game
