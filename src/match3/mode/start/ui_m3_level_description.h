// The window before a level: its number, its goals, and the boosters that the player takes along. All it gives is the
// player's decision, and the boosters in the session.
//
// What events and offers add to it stands in ui_m3_level_description_events.cpp.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "match3/mode/start/level_start_window.h"
#include "match3/mode/start/ui_free_booster.h"
#include "match3/mode/start/ui_horizontal_boosters.h"
#include "match3/mode/start/ui_horizontal_goals.h"
#include "match3/session/m3_tutorial.h"
#include "match3/sim/sim.h"
#include "records/shared/player_avatars_enums.h"
#include "ui/place.h"
#include "ui/widgets/ui_avatar_spec.h"

namespace game {

class GvntBase;
class IGvntCollectingCurrency;
class LevelSequence;
class M3GameSession;
class M3IConfRepo;
class M3IScriptHooks;
class SpecialOffer;
struct ConfSpecialOfferGvntXMultiply;
struct ItemAmount;
struct ProtoGvntPlayerAvatar;

class UIM3LevelDescription : public LevelStartWindow, public UIWindowWithAvatar {
 public:
  static constexpr const char* NAME = "UIM3LevelDescription";
  static constexpr int SORTING_ORDER_HEART = 20;
  static constexpr int SORTING_ORDER_CANCEL_BUBBLE = 40;
  static constexpr std::uint32_t BOOSTER_OFFER_ATTEMPTS = 4;  // losses in a row
  static constexpr std::uint32_t BOOSTER_OFFER_LEVEL = 20;
  enum class LevelDecision : std::int32_t { Unknown = 0, WillPlay = 1, Rejected = 2 };
  using Callback = std::function<void()>;

  class UITitleLevel {
   public:
    UITitleLevel(Place root, std::uint32_t number) : title_tf(&root["text"].As<Label>()), number(number) {}

    void Init();
    void Clean();

   private:
    Ref<Label> title_tf;
    std::uint32_t number;
  };

  // Open calls one of the two callbacks. It rejects at once when there is no session.
  static void Open(M3GameSession* game, Callback OnPlay, Callback OnRejectPlay, bool from_prev_level);

  UIM3LevelDescription();
  ~UIM3LevelDescription() override;

  bool IsRetry() const override { return has_failed_level; }
  bool level_started() const { return level_decision == LevelDecision::WillPlay; }
  void OnStartLevel();
  void Close();  // asks first when that loses the player a lent booster
  void Dismiss() override;

  void UpdateBoosterPanel();
  void ActivateBooster(const M3Booster& booster);
  void ActivateRainbow();
  void ActivateAllBoosters();
  void OnBoosterApplied(const ItemAmount& booster, SceneObject* target);  // won from an advertisement

  static void HideOnClose(SceneObject& object) { hide_on_close.push_back(&object); }
  const ProtoGvntPlayerAvatar* GetAvatarProto(EnumPlayerAvatar avatar) const;

  void Start() override;
  void Update() override;
  void OnBackgroundClick() override;
  void OnClose() override;
  bool OnAndroidBack() override;
  void OnRelease() override;
  UIAvatarSpec GetAvatarSpec() const override;

  Callback OnPlay, OnRejectPlay;
  bool from_prev_level = false;
  SceneObject& ui_safe_area() { return Part("ui_safe_area"); }
  SceneObject& money_counter_layout() {
    return Part("ui_safe_area/coins_counter_container_anime/coins_counter_container/coins_counter");
  }

 protected:
  // The kinds of levels override these functions.
  virtual void OnInit() {}
  virtual bool IsOutdated() const;  // the level would bring nothing any more
  virtual void SetupCharacterImage();
  virtual void SetupWidgets();  // the cards of events and competitions

  static inline std::vector<Ref<SceneObject>> hide_on_close;

  bool has_failed_level = false;  // this is another try
  LevelSequence* level_sequence = nullptr;
  std::unique_ptr<UITitleLevel> title;
  std::unique_ptr<UIHorizontalGoals> goals, goals_beside_streak;  // one of them is shown

 private:
  void Init();
  void CreatePreview();
  void ShowLostLife();
  void SetupButtons();
  void SetupMessageBubble();
  bool WarnOfLostBooster();
  const UIBoosterItem* FindOpenSlot(std::uint32_t booster_id) const;
  static Task<void> OfferBooster(Ref<UIM3LevelDescription> window);

  void SetupChampionsFrame();
  GvntBase* FindCollectingEvent() const;
  void ShowGvntOffer(GvntBase& event);
  void MarkGvntOffer(const GvntBase& event, const ConfSpecialOfferGvntXMultiply& conf, bool is_running);
  void ShowGvntCurrency(GvntBase* event);
  void WriteGvntAmount(const IGvntCollectingCurrency& collecting);
  void HideGvntCurrencyAtEnd();
  void ShowOtherOffer();
  void ShowGoals();

  LevelDecision level_decision = LevelDecision::Unknown;
  std::unique_ptr<M3IConfRepo> configs;
  std::unique_ptr<M3IScriptHooks> board_scripts;
  M3Tutorial tutorial;
  std::unique_ptr<M3Sim> m3;  // a board that stands still and knows the goals and boosters
  std::unique_ptr<UIHorizontalBoosters> boosters_panel;
  UIAdFreeBoosterWidget free_booster_widget;
  std::unique_ptr<UIRejectFreeBoosterPopup> lose_free_booster_popup;  // while it is shown
  std::vector<const ProtoGvntPlayerAvatar*> additional_avatars;
  const GvntBase* collecting_event = nullptr;  // while the window promises its currency
  std::shared_ptr<void> other_offer;
  Subscription on_offers_refreshed;
};

}  // namespace game
