// UIBillingResultGoldenTicket greets who has bought the season's ticket, and lists what it brings.
#pragma once

#include <cstdint>
#include <string>

#include "engine/base/task.h"
#include "records/progression/stock_enums.h"
#include "shop/results/billing_result_base.h"
#include "ui/place.h"

namespace game {

class UIBillingResultGoldenTicket final : public UIBillingResultBase {
 public:
  enum class Look {
    Icons,     // two of them, which fly to the counters
    Revealed,  // five rows that the first tap reveals
    Rows,
    Plates,
  };
  struct Row {
    Look look;
    bool lists_boosters = false;
    bool has_quests = false;
  };

  void Start() override;

  const Row* row = nullptr;

 private:
  std::int64_t GetAmount(EnumStock item) const;  // that the ticket has given
  std::string GetTitle() const;
  void SetupFrame(const char* title_path, const char* button_path);
  void FillIcons();
  void FillRows(Place rows);
  void ListOtherGifts(Place places);  // that have no row of their own
  void FillPlates();
  void ShowLives(SceneObject& label);
  Task<void> PlayAnimLives(Place label, std::int64_t cur_lives, std::int64_t need_lives);
  void Claim();
  void LetIconsFly();
};

}  // namespace game
