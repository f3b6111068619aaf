// Packs for one player: several to be bought one by one, or two of which one is bought.
#pragma once

#include <string>

#include "shop/offers/windows/personal/ui_packs_once.h"

namespace game {

class UIPacksForYou : public UIPacksOnce {
 protected:
  void FillWindow(const std::string& title, const std::string& sub_title);
  SceneObject& GetPlate(std::size_t pack) override;
  SceneObject& GetBadge(std::size_t pack) override;

 private:
  void FillPack(std::size_t pack);
  virtual std::size_t GetPlateNumber(std::size_t pack) const { return pack + 1; }
};

class UIGiftsForPay final : public UIPacksForYou {
 public:
  static constexpr const char* NAME = "UIGiftsForPay";

 private:
  void Fill() override;
  void OnCardOpened() override;
};

// The first pack, which is the cheaper one, stands last.
class UISuperWhale final : public UIPacksForYou {
 public:
  static constexpr const char* NAME = "UISuperWhale";

 private:
  void Fill() override;
  std::size_t GetPlateNumber(std::size_t pack) const override { return packs.size() - pack; }
};

}  // namespace game
