#include "competitions/regatta/regatta_rating.h"

#include <algorithm>
#include <numeric>

namespace game {

bool SortByScore(const RegattaRatingItem& a, const RegattaRatingItem& b, std::uint32_t my_player_id) {
  if (a.score != b.score) return a.score > b.score;
  if (a.score == 0 && (a.player_id == my_player_id) != (b.player_id == my_player_id))
    return a.player_id == my_player_id;
  return a.time_passed < b.time_passed;
}

const RegattaRatingItem* FindRatingWinner(const RegattaRating& rating, std::uint32_t required_score) {
  const auto winner = std::ranges::find_if(
      rating, [=](const RegattaRatingItem& item) { return item.place == 1 && item.score >= required_score; });
  return winner == rating.end() ? nullptr : &*winner;
}

void SetRatingPlaces(RegattaRating& rating, std::uint32_t my_player_id) {
  std::vector<std::size_t> order(rating.size());
  std::iota(order.begin(), order.end(), 0u);
  std::ranges::stable_sort(
      order, [&](std::size_t a, std::size_t b) { return SortByScore(rating[a], rating[b], my_player_id); });
  for (std::size_t i = 0; i < order.size(); ++i) rating[order[i]].place = std::int32_t(i) + 1;
}

RegattaRating MakeTinyRating(const RegattaRating& rating, std::uint32_t my_player_id) {
  RegattaRating tiny = rating;
  std::ranges::stable_sort(tiny, {}, &RegattaRatingItem::place);
  const auto second = std::ranges::find_if(tiny, [&](const RegattaRatingItem& item) {
    const bool player_leads = tiny.front().player_id == my_player_id;
    return player_leads ? item.place > tiny.front().place : item.player_id == my_player_id;
  });
  if (second != tiny.end()) std::iter_swap(tiny.begin() + 1, second);
  tiny.resize(std::min<std::size_t>(tiny.size(), second == tiny.end() ? 1 : 2));
  return tiny;
}

}  // namespace game
