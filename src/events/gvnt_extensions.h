// Questions that the whole game asks of a live event: its state, and the tutorials that it has shown.
#pragma once

#include <cstdint>
#include <functional>

#include "events/gvnt_capabilities.h"
#include "progression/inventory/limits.h"

namespace game {

class GvntBase;
class GvntHub;
class GvntProgress;
class GvntWithQuestRewards;
class IGvnt;
struct ConfMergeFieldVFX;

namespace GvntExtensions {

// State of the event
std::uint32_t GetId(const IGvnt& gvnt);
bool IsIncoming(const IGvnt& gvnt);
bool IsActive(const IGvnt& gvnt);
bool IsFinished(const IGvnt& gvnt);
bool IsFinishedOrTimedOut(const IGvnt& gvnt);  // also one that has not begun
bool IsReadyForPlayer(const GvntBase& gvnt);   // its story was told
bool IsReadyForM3(const GvntBase& gvnt);       // and the player knows how it goes
bool GoesOnWhenWon(const GvntBase& gvnt);      // in its special shop
bool IsSpecialShopMode(const GvntBase& gvnt);  // only that is left
// HasMoreToWin is false when nothing is left that levels could lead to. Levels pay all the same: the maker may add a
// day.
bool HasMoreToWin(const GvntBase& gvnt);
// A later event of its kind has begun. All that both would use is the later one's.
bool HasSuccessor(const GvntBase& gvnt);
bool HasSoonFinishingGvnt(const GvntHub& hub);                 // within five days
IGvntDecorateFestivalSquare* WithFestivalSquare(IGvnt& gvnt);  // none unless it has themes
bool HasSpecialOfferGroupXMyltiply(const IGvntCollectingCurrency& gvnt);
bool IsPassed(const ConfGvntCheckpoint& checkpoint, const GvntProgress& progress);
bool HasNewCheckpoints(const GvntBase& gvnt);  // passed, and not shown yet
const ConfMergeFieldVFX& GetMergeFieldVFXSpec(const GvntBase& gvnt);

// Tutorials of the event. An event without a tutorial counts as taught. The limits remember which events were taught;
// the states of the tutorials themselves don't count.
LimitId GvntTutorialLimitId(const IGvnt& gvnt);
LimitId GvntAdditionalTutorialLimitId(const IGvnt& gvnt);
LimitId GvntSpecialShopTutorialLimitId(const IGvnt& gvnt);
bool IsTutorialActive(const GvntBase& gvnt);
bool IsTutorialComplete(const GvntBase& gvnt);
void RunTutorial(GvntBase& gvnt);
void MarkIntroTutorialAsComplete(GvntBase& gvnt);
bool IsAdditionalTutorialActive(const GvntBase& gvnt);
bool IsAdditionalTutorialComplete(const GvntBase& gvnt);
// RunAdditionalTutorial can hand arguments to the tutorial's script: `push_arguments` is called as it starts.
void RunAdditionalTutorial(GvntBase& gvnt, std::function<void()> on_complete = {},
                           std::function<void()> push_arguments = nullptr);
bool IsSpecialShopTutorialActive(const GvntBase& gvnt);
bool IsSpecialShopTutorialComplete(const GvntBase& gvnt);
void RunSpecialShopTutorial(GvntBase& gvnt, std::function<void()> on_complete = {});
bool IsBeingTaught(const GvntBase& gvnt);  // one of its lessons runs, whichever

void PostponeReminder(const GvntBase& gvnt);  // the player is in its window now

// Parts that begin anew with the event
void ResetQuestTaskSlots(GvntWithQuestRewards& gvnt);
void ResetMergeField(GvntBase& gvnt);
void SetMergeFieldInitialState(GvntBase& gvnt);
void ResetLevelSequences(GvntBase& gvnt);
void ClearLevelSequences(GvntBase& gvnt);
void ResetContextualTutorials(GvntBase& gvnt);

}  // namespace GvntExtensions

}  // namespace game
