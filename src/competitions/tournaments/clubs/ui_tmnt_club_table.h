// UITmntClubTable is the window of a tournament that clubs play together: it lists clubs, and the members of the
// player's own. Its lists have a template "bubble_01", and "bubble_02" for what is the player's.
#pragma once

#include <cstdint>
#include <vector>

#include "competitions/tournaments/windows/ui_tmnt_table.h"
#include "ui/widgets/ui_avatar_spec.h"

namespace game {

class UITmntClubTable : public UITmntTable {
 public:
  using Clubs = std::vector<TmntRatingsClubsItem>;
  using Members = std::vector<TmntRatingsClubsTeamMember>;

 protected:
  void SetupList(ScrollView& list);  // empty and out of sight
  // Rows are filled anew. They come in the order of places; `mine` is the index of the player's row, or -1.
  struct Rows {
    std::vector<SceneObject*> rows;
    std::int32_t mine = -1;
  };
  Rows ShowClubs(ScrollView& list, const Clubs& clubs);
  Rows ShowMembers(ScrollView& list, const Members& members);
  // ShowChange moves the rows from where they were when the player last saw them.
  void ShowChange(ScrollView& list, const Rows& rows, EnumLimit last_seen, std::size_t least_rows = 2);

  static std::uint32_t MyClub();  // 0: none
  void OpenClub(std::uint32_t club_id);

 private:
  static SceneObject& Clear(ScrollView& list);
};

}  // namespace game
