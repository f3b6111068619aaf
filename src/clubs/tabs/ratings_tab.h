// The best clubs and players, of the world and of the player's country.
#pragma once

#include <string>
#include <vector>

#include "clubs/windows/ui_clubs_hub.h"
#include "records/net/club_calls.h"
#include "records/net/clubs.h"
#include "records/net/social_calls.h"

namespace game {

// Keeps the last server answer and redraws the rows from it when the mode or region changes.
// Activate clears this state at both ends of a visit, and GetRatings fills it: the response first,
// the pictures later.
class UIClubsHub::RatingsTab final : public UIClubsHub::Tab {
 public:
  // None is the state before the first Activate. It differs from both real choices, so the first
  // SetMode isn't taken for a repeat.
  enum class Mode { None = 0, Clubs = 1, Members = 2 };
  enum class Region { None = 0, Global = 1, Country = 2 };

  explicit RatingsTab(UIClubsHub& ui);

  std::string GetName() const override;
  void Activate(bool on) override;
  static std::string GetRegionName();

 private:
  using Players = std::vector<SocialPlayer>;

  void SetupToggle(const char* path, std::string caption, Mode its_mode);
  void SetupRegion(const char* button, std::string caption, Region its_region);
  void SetMode(Mode new_mode);
  void SetRegion(Region new_region);
  void UpdateRegionButtons();

  Task<bool> GetRatings();
  void RenderRatings();
  void RenderClubsEntries(const std::vector<ClubRatingEntry>& entries);
  void RenderMemberEntries(const std::vector<ClubRatingMember>& entries, const Players& players);
  void ClearRatings();
  SceneObject& AddRow(const std::string& tpl);

  std::optional<RPC_RSP_CLUB_GET_RATINGS> last_response;
  // Parallel to members_global and members_region of last_response; empty until the pictures have
  // come.
  Players cached_soc_players_global, cached_soc_players_region;
  std::vector<Ref<SceneObject>> rows;
  Mode mode = Mode::None;
  Region region = Region::None;
  std::int32_t visits = 0;  // what comes after the last one has ended is dropped
};

}  // namespace game
