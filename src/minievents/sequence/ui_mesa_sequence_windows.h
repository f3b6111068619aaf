// The small windows of mini-events with lives of their own. Each is a row for each kind.
#pragma once

#include <string>

#include "common/settled_items.h"
#include "engine/input/pointer_events.h"
#include "ui/dialogs/ui_guide.h"
#include "ui/widgets/ui_avatar_spec.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class MesaBase;
class MesaBaseM3Sequence;

// MesaSequenceAvatar is the character who watches: the neighbour, or the heroine with the nestling in her hand.
struct MesaSequenceAvatar {
  UIAvatarSpec (*make)(const std::string& clip) = nullptr;
  std::string clip;
  std::string pivot = "texture_render/pivot";
};
UIAvatarSpec VerazAvatar(const std::string& clip);

// UIMesaAddLives opens when all lives are lost: they come back after a while, or at once for money.
class UIMesaAddLives final : public UIWindowBase, public UIWindowWithAvatar {
 public:
  static constexpr const char* NAME = "UIMesaAddLives";
  struct Row {
    std::string timer, message;
    MesaSequenceAvatar avatar;
    bool buys_after_bank;  // as soon as a purchase there covers the price
  };

  void Start() override;
  void Update() override;  // closes once there are lives again, or the time is over
  bool OnAndroidBack() override;
  UIAvatarSpec GetAvatarSpec() const override { return row->avatar.make(row->avatar.clip); }
  void PurchaseLives();

  const Row* row = nullptr;
  MesaBaseM3Sequence* mesa = nullptr;

 private:
  void OpenBank();
  void CompleteLivesPurchase(const SettledItems& items);

  ItemAmount skip_cost;
  bool monitor_lives = true;
  SettledItems purchases;  // in the bank, on the way here
};

// UIMesaLivesRestored tells that the lives have come back.
class UIMesaLivesRestored final : public UIWindowBase, public UIWindowWithAvatar {
 public:
  static constexpr const char* NAME = "UIMesaLivesRestored";
  struct Row {
    std::string title, message;
    MesaSequenceAvatar avatar;
  };

  void Start() override;
  void Update() override;  // closes when the time is over
  bool OnAndroidBack() override;
  UIAvatarSpec GetAvatarSpec() const override { return row->avatar.make(row->avatar.clip); }

  const Row* row = nullptr;
  MesaBase* mesa = nullptr;
};

// UIMesaSequenceFinish tells how the mini-event has ended.
class UIMesaSequenceFinish final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIMesaSequenceFinish";
  struct Row {
    std::string title, won, lost, sad_caption;
  };

  void Start() override;
  bool OnAndroidBack() override;

  const Row* row = nullptr;
  bool success = false;
};

// Everybody is happy.
class UIMesaSequenceComplete final : public UIWindowBase, public UIWindowWithAvatar, public PointerClickHandler {
 public:
  static constexpr const char* NAME = "UIMesaSequenceComplete";
  struct Row {
    std::string message;
    MesaSequenceAvatar avatar;
    std::string picture;  // of who is happy
  };

  void Start() override;
  void OnPointerClick(PointerEvent&) override { CloseSelf(); }
  bool OnAndroidBack() override;
  UIAvatarSpec GetAvatarSpec() const override { return row->avatar.make(row->avatar.clip); }

  const Row* row = nullptr;
};

class UIMesaSequenceGuide final : public UIGuide {
 public:
  static constexpr const char* NAME = "UIMesaSequenceGuide";
  void Start() override;
};

}  // namespace game
