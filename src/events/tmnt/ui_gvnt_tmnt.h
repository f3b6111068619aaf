// The tournament of a live event: its table, and its guide.
#pragma once

#include "events/popups/ui_gvnt_guide.h"
#include "ui/place.h"

namespace game {

class TmntGvnt;
struct TmntRatingsCommonItem;
struct TmntRatingsGvntGrowing;
struct TmntRatingsStatus;

class UIGvntTmnt final : public UIGvntBase {
 public:
  static constexpr const char* NAME = "UIGvntTmnt";
  static constexpr std::int32_t MAX_TOP_ITEMS = 100;

  void SafeStart() override;

  TmntGvnt* tmnt = nullptr;  // set by whoever opens it

 private:
  void SetupPlayButton();
  static Task<void> LoadRatings(Ref<UIGvntTmnt> window);
  void BuildRows(const TmntRatingsGvntGrowing& ratings);
  void FillRow(Place row, std::int32_t place, const TmntRatingsCommonItem& item, bool is_own);
};

class UIGvntTmntInfo final : public UIGvntGuide {
 public:
  static constexpr const char* NAME = "UIGvntTmntInfo";

 private:
  void SetTexts() override;
};

}  // namespace game
