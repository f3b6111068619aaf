// UIGvntHelper leads the player through a live event: who it welcomes, what it tells, what it gives, and how it ends.
// It also has what the windows of events share.
//
// ui_gvnt_dialogs.cpp has the event's way from its welcome to its end, ui_gvnt_reward_dialogs.cpp what it gives
// meanwhile, ui_gvnt_prolongation.cpp the time that can be bought, ui_gvnt_resets.cpp what is taken back and returned,
// ui_gvnt_failed_bubbles.cpp what a lost level costs.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/settled_items.h"
#include "engine/base/engine_ns.h"
#include "events/gvnt_capabilities.h"
#include "events/ui/side_activity_dlc_lock.h"
#include "records/events/kinds_enums.h"
#include "ui/place.h"

namespace game {

class ConditionalRewards;
class Configs;
class GvntBase;
class GvntHub;
class GvntProgress;
class IGvnt;
class IInventory;
enum class EnumCharacter : std::int32_t;
enum class EnumDressVariant : std::int32_t;
struct ConfClothesDummy;
struct ConfGvntBase;
struct ConfGvntDecorShop;
struct ConfUIM3FailedBubble;
struct ProtoClothesItem;
struct ProtoDress;
struct ProtoFestiveDecor;

class UIGvntHelper {
 public:
  using Items = SettledItems;

  // CheckShowFullscreenDialog tells whether the event takes the screen now: it has opened something, or waits for what
  // it has opened.
  static bool CheckShowFullscreenDialog(GvntBase& gvnt);
  static bool CheckDuring(GvntBase& gvnt);
  static bool CheckComplete(GvntBase& gvnt, bool need_paid_ui_attention);
  static bool CheckOutro(GvntBase& gvnt);
  static bool CheckGvntRewardDialogs(GvntBase& gvnt);
  static bool HasRewardToHandOver(GvntBase& gvnt);        // decor without its place, or a box that is still shut
  static bool WillPlace(const ProtoFestiveDecor& decor);  // an event still shows the player its place in the house
  static bool CanBeProlonged(const GvntBase& gvnt, bool with_logs);  // the offer of more time may start
  static bool CheckProlong(GvntBase& gvnt);                          // and it does
  static bool CheckActiveProlongation(const GvntBase& gvnt);         // it runs
  static bool IsStillPlayed(const GvntBase& gvnt);  // also one that is over, while the player may give up or go on
  static bool TryGvntMainAttentionPaid();
  static bool TryGvntOutroAttentionPaid();

  inline static bool show_story_lock_wnd = true;  // a held event may still be announced in this run of the game
  inline static bool hold_check_fullscreen_dialog = false;  // a window of an event is up that nothing may cover
  inline static bool force_outro = false;  // the player has asked for the ending: it need not wait its turn

  // The failed bubbles warn what giving up a level costs. The first function builds a bubble of its own, the others an
  // icon for one that is shared.
  static bool ShowFailedBubbleIfNecessary(SceneObject& failed_bubble, const IGvnt* gvnt);
  static SceneObject* TryShowFailedBubbleGeoSocietyX2(const ConfUIM3FailedBubble& conf, SceneObject& root,
                                                      const IGvnt* gvnt);
  static SceneObject* TryShowFailedBubbleGvntResources(const ConfUIM3FailedBubble& conf, SceneObject& root,
                                                       const IGvnt* gvnt);

  // Statistics
  static void AnalyticsLogAction(const IGvnt& gvnt, const std::string& action);
  static void AnalyticsLogActionCurGvnt(const std::string& action);  // of the event with quests, if one runs

  // Records and places of rewards
  static const ConfGvntBase* GetGvntConfByType(EnumGvntType type, Configs& configs);  // none for a kind without one
  static std::int32_t GetRewardIndex(const Items& reward, const ConfGvntDecorShop& shop, Configs& configs,
                                     const ItemTypes& types = {});  // of its main item; -1: none
  // The dummy that will wear the next reward, and its place in the list; none and -1 where there is none.
  static const ConfClothesDummy* FindDummyCurrent(Configs& configs, const std::vector<std::uint32_t>& dummy_ids,
                                                  const GvntProgress& progress, std::int32_t& index);
  static const ConfClothesDummy* FindDummyConfByClothesItem(Configs& configs,
                                                            const std::vector<std::uint32_t>& dummy_ids,
                                                            std::uint32_t item_id, std::int32_t& index);
  static const ProtoClothesItem* GetCurrentClothesItem(Configs& configs, const GvntProgress& progress);

  // Taken back from the player
  static void RemoveCurrency(IInventory& inventory, std::uint32_t proto_id);  // all that there is
  static void ResetShop(std::uint32_t shop_id);
  static bool HasTakenBack(const GvntBase& gvnt);  // something that the player hasn't won again yet
  static void ReturnPieces(const GvntHub& hub);    // all that was taken back and can't be won now
  static void FestivalSquareThemesEnsure(IGvntDecorateFestivalSquare* square);
  static void FestivalSquareThemesCleanup(IGvntDecorateFestivalSquare* square);
  static void FestivalSquareThemesResetToDefault();

  // Looks of dresses and rewards
  static const ProtoDress& GetPreviewVariant(const ProtoDress& dress_proto, Configs& configs);
  static EnumDressVariant DefinePreviewDressVariant(EnumCharacter character);
  static bool IsMale(EnumCharacter character);
  static bool IsAnimal(EnumCharacter character);
  static bool SetupConditionalReward(const ConditionalRewards& conditional_rewards, EnumGvntType gvnt_type, Place card,
                                     std::uint32_t reward_id);
};

}  // namespace game
