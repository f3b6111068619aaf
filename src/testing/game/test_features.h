// These features do what a test tells them. They serve tests of windows that show features between levels.
#pragma once

#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "clubs/clubs_hub.h"
#include "common/feature_list.h"
#include "common/g.h"
#include "common/l.h"
#include "common/settled_items.h"
#include "progression/inventory/inventory.h"
#include "progression/mail/letter.h"
#include "progression/mail/letters_manager.h"
#include "records/settings/features.h"
#include "shop/offers.h"
#include "ui/ui.h"
#include "world/hud/ui_idle_hud.h"
#include "world/idle/game_mode_idle.h"

namespace game {

// Puts it in the place of one of the root's managers, under a new HUD.
template <class Feature, class Manager>
Feature& ReplaceAtHome(Owned<Manager>& manager) {
  UI::Close<UIIdleHud>({.immediately = true});
  manager = std::make_unique<Feature>();
  G::self->idle_mode->OpenHud();
  return static_cast<Feature&>(*manager);
}

// SwitchOn does as the configuration would.
inline void SwitchOn(EnumFeature feature) {
  static std::deque<ConfGlobalFeatureList> lists;  // they stay where they are
  ConfFeatureList& entry = lists.emplace_back().features.emplace_back();
  entry.feature = feature;
  entry.state = EnumFeatureState::ON;
  G::self->feature_list->UpdateFromConfig(lists.back());
}

class TestLetters final : public LettersManager {
 public:
  TestLetters()
      : LettersManager(*G::self->news, *G::self->pendings, *G::self->conf, G::self->clubs_hub->invites,
                       *G::self->promo_codes) {}

  void Post(std::string title, std::string text = {}, SettledItems rewards = {}) {
    waiting.push_back(std::make_shared<Letter>(*this, std::move(title), std::move(text), std::move(rewards)));
  }
  std::uint32_t GetLettersCount() const override { return std::uint32_t(waiting.size()); }
  std::shared_ptr<ILetter> FindFirstLetter() override { return waiting.empty() ? nullptr : waiting.back(); }

  std::string read;  // their titles

 private:
  struct Letter final : ILetter {
    Letter(TestLetters& box, std::string title, std::string text, SettledItems rewards)
        : box(box), title(std::move(title)), text(std::move(text)), rewards(std::move(rewards)) {}
    std::string GetTitle() const override { return title; }
    std::string GetText() const override { return text; }
    std::string GetSignature() const override { return L::T("Почта Брелвика"); }
    std::uint32_t GetCtime() const override { return 0; }
    SettledItems GetRewards() const override { return rewards; }
    void OnRead() override {
      box.read += title;
      G::self->player_inventory->Add(rewards);
      std::erase_if(box.waiting, [this](const auto& letter) { return letter.get() == this; });
    }

    TestLetters& box;
    const std::string title, text;
    const SettledItems rewards;
  };

  std::vector<std::shared_ptr<Letter>> waiting;
};

}  // namespace game
