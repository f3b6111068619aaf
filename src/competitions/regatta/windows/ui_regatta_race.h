// The race in the regatta's window: first as the player last saw it, then what has changed since, all boats at once.
// Once somebody has won, the winner comes in first and nothing changes any more.
#pragma once

#include <cstdint>
#include <functional>
#include <limits>
#include <vector>

#include "competitions/regatta/windows/ui_regatta_player_widget.h"
#include "engine/base/task.h"

namespace game {

class Regatta;
struct ConfRoyalRegattaStage;

class UIRegattaRace final : public Component {
 public:
  using Widget = Ref<UIRegattaPlayerWidget>;
  struct Callbacks {
    std::function<void()> UpdateTexts;
    std::function<void()> LeaveRound;
    std::function<void(Vec3 position)> ShowReward, PresentReward;  // on a tap, and by itself
    std::function<void()> CloseReward;
  };

  // The first widget is the player's.
  void Init(Regatta& its_regatta, std::vector<Widget> its_widgets, Callbacks its_callbacks);
  void SetRating(const RegattaRating& rating);  // shows it, and remembers it as seen
  bool round_finished() const { return round_finished_; }
  UIRegattaPlayerWidget& MyWidget() const { return *widgets.front(); }

 private:
  static constexpr std::uint32_t NO_LIMIT = std::numeric_limits<std::uint32_t>::max();

  struct Move {
    Widget widget;
    std::uint32_t score;
  };

  RegattaRating LastSeenRating() const;
  void ShowLastSeen(const RegattaRating& items);
  void InitWidget(const RegattaRatingItem& item, UIRegattaPlayerWidget& widget, std::uint32_t score_limit = NO_LIMIT);
  UIRegattaPlayerWidget* GetWidgetOrCreate(const RegattaRatingItem& item);
  UIRegattaPlayerWidget* FindWinner() const;
  std::vector<Move> GetWidgetsWithNewProgress(std::uint32_t score_limit = NO_LIMIT) const;
  std::uint32_t GetPrevLeaderId() const;  // 0: there is none
  std::uint32_t GetCurrentLeaderId() const;

  Task<void> PlayChanges();
  Task<void> PlayWin(Widget winner);
  Task<void> PlayProgress();
  Task<void> SailAll(std::vector<Move> moving);
  Task<void> UpdateFirstPlaceFlags(bool force_hide);
  void UpdateLastSeenPlaces();
  void PresentStageRewardIfNecessary();
  Task<void> PresentStageReward(Widget widget);

  const ConfRoyalRegattaStage& stage() const;

  Regatta* regatta = nullptr;
  std::vector<Widget> widgets, active_widgets;  // all that there are, and those that show somebody
  Callbacks callbacks;
  bool round_finished_ = false;
  Routine race;
};

}  // namespace game
