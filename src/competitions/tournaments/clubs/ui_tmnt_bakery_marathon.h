// The cupcake marathon: the player's win streak and record, what they are worth to the club, and the clubs' table.
#pragma once

#include "competitions/tournaments/clubs/ui_tmnt_club_table.h"
#include "ui/place.h"

namespace game {

class UITmntBakeryMarathon final
    : public UITmntTableOf<UITmntBakeryMarathon, TmntBakeryMarathon, TmntRatingsBakeryMarathon, UITmntClubTable> {
 public:
  static constexpr const char* NAME = "UITmntBakeryMarathon";

  // Open creates the window at once; it becomes visible together with its table.
  static void Open(TmntBakeryMarathon& tmnt, const Poly<TmntRatings>& ratings = {},
                   const std::function<void()>& on_close = {});

  void Start() override;

 private:
  void ShowRatings(const TmntRatingsBakeryMarathon& loaded) override;
  void SetupTexts();
  void SetupTabs();
  void ShowBestScore();
  void ShowClub();
  void ShowClubPlace(std::uint32_t place);
  void ShowTable(const char* panel, bool on);
  void RefreshRatings();
  const TmntRatingsClubsItem* GetMyClubItem() const;
  void Opened();
  bool IsRecord() const { return best_score != last_best_score; }  // the player hasn't seen it yet

  Place PanelPart(std::string_view path);  // of the screen, without the card to play with
  Place Screen(std::string_view path);

  TmntRatingsBakeryMarathon ratings;
  std::uint32_t best_score = 0, last_best_score = 0;
};

}  // namespace game
