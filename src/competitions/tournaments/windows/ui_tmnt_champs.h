// High society: who has finished the story's levels goes on here with the champions'.
#pragma once

#include <cstdint>

#include "competitions/tournaments/windows/ui_tmnt_table.h"
#include "ui/place.h"
#include "ui/widgets/ui_avatar_spec.h"

namespace game {

class LevelSequence;
class PlaceChange;
class UISlotsRecycler;

class UITmntChamps final : public UITmntTableOf<UITmntChamps, TmntChamps, TmntRatingsChamps>,
                           public UIWindowWithAvatar {
 public:
  static constexpr const char* NAME = "UITmntChamps";
  // Time is up in the last two; the results are there in the last.
  enum class Mode : std::int32_t { Normal = 0, Counting = 1, Finished = 2 };

  static void ShowHud();  // unless a level is about to begin

  void Start() override;
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Dedudov("dreamy_speaking_2"); }
  void OnPlay();

 private:
  void OnTimeRunOut();
  void SetupPlayButton(Mode mode);
  void ShowCountingPanel();
  Place PanelPart(const char* path);

  // There may be a great many players: only the rows in sight exist.
  void ShowRatings(const TmntRatingsChamps& ratings) override;
  SceneObject& Template(std::size_t index);
  void FillRow(Place row, std::int32_t index);
  void ShowMyPlace(PlaceChange places, UISlotsRecycler& rows, std::int32_t mine);
  void ScrollToSlot(PlaceChange& places, UISlotsRecycler& rows, std::int32_t index);

  LevelSequence* level_seq = nullptr;
  TmntRatingsChamps last_ratings;
  std::int32_t seen_index = -1;  // the player's, the last time
  Ref<SceneObject> prev, cur;    // the rows that were last filled for that place, and for the player
};

}  // namespace game
