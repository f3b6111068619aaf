/*
 * Names the game action behind an analytics event, so that a gain or loss of resources can be told
 * by its cause. MapToAction looks the event up in one table; most rows hold a fixed action, while
 * others work it out from the event's fields or the state of the game. Events without a row become
 * Unknown. AddResourceActions extends the same table, so rows have to be added before their events
 * are mapped.
 */
#include "analytics/resource_log/resource_actions.h"

#include "analytics/analytics_extensions.h"
#include "analytics/event_table.h"
#include "analytics/stats_util.h"
#include "records/analytics/live_event_events.h"
#include "records/analytics/progress_events.h"
#include "records/analytics/social_events.h"
#include "records/events/kinds_enums.h"
#include "records/shop/ads_enums.h"

namespace game {
namespace {
namespace actions {

using enum EnumResourceGameAction;

// OfPayment compares a payment's offer id with this one; a match is told as OfferProtractedFail
// instead of BuyCoins.
constexpr std::uint32_t PROTRACTED_FAIL_OFFER_ID = 78223719;

// OfAd searches this from the front and takes the first match, so a second row for the same
// placement would have no effect. A placement without a row comes out as Unknown. Both offerwall
// placements share one action.
constexpr std::pair<EnumAdPlacement, EnumResourceGameAction> BY_PLACEMENT[] = {
    {EnumAdPlacement::VictoryScreen, LevelCompleteWatchAd},
    {EnumAdPlacement::ClubsLivesInbox, GiftLivesWatchAd},
    {EnumAdPlacement::AdChest, AdChest},
    {EnumAdPlacement::LostScreen, LevelLostWatchAd},
    {EnumAdPlacement::DoubleLevelReward, DoubleLevelReward},
    {EnumAdPlacement::AdSurpriseBox, AdSurpriseBox},
    {EnumAdPlacement::M3StartFreeBooster, M3StartFreeBooster},
    {EnumAdPlacement::GvntFlowerFestBoostPot, GvntAdBoostPot},
    {EnumAdPlacement::OfferwallBankScreen, OfferwallReward},
    {EnumAdPlacement::OfferwallBankScreenTapjoy, OfferwallReward},
};

// Each horoscope has its own action, while the two advents share MesaAdvent. A type without a row
// isn't Unknown: OfMesaMilestone falls back to the general MesaMilestone.
constexpr std::pair<EnumMesaType, EnumResourceGameAction> BY_MINI_EVENT[] = {
    {EnumMesaType::Horoscope01Aries22, MesaHoroscope01Aries22},
    {EnumMesaType::Horoscope02Taurus22, MesaHoroscope02Taurus22},
    {EnumMesaType::Horoscope03Gemini22, MesaHoroscope03Gemini22},
    {EnumMesaType::Horoscope04Cancer22, MesaHoroscope04Cancer22},
    {EnumMesaType::Horoscope05Leo22, MesaHoroscope05Leo22},
    {EnumMesaType::Horoscope06Virgo22, MesaHoroscope06Virgo22},
    {EnumMesaType::Horoscope07Libra22, MesaHoroscope07Libra22},
    {EnumMesaType::Horoscope08Scorpio22, MesaHoroscope08Scorpio22},
    {EnumMesaType::Horoscope09Sagittarius22, MesaHoroscope09Sagittarius22},
    {EnumMesaType::Horoscope10Capricorn22, MesaHoroscope10Capricorn22},
    {EnumMesaType::Horoscope11Aquarius23, MesaHoroscope11Aquarius23},
    {EnumMesaType::Horoscope12Pisces23, MesaHoroscope12Pisces23},
    {EnumMesaType::Advent01Christmas23, MesaAdvent},
    {EnumMesaType::Advent02Carnival24, MesaAdvent},
};

// Splits boosters for two rows of the table. A hammer spent is LevelUseBooster and a hammer bought
// is LevelBuyInstantBooster; a double rocket, not being listed here, gives LevelStart and
// BuyM3Booster. A new booster of the instant kind has to be added here, or both its use and its
// purchase are filed with the others.
bool IsInstant(const EventM3Booster& event) {
  const auto booster = EnumStock(event.proto_id);
  return booster == EnumStock::M3_BOOSTER_GLOVE || booster == EnumStock::M3_BOOSTER_HAMMER ||
         booster == EnumStock::M3_BOOSTER_SLEDGEHAMMER;
}

EnumResourceGameAction OfAd(const EventRewardedAdImpression& event) {
  // The event carries the placement as a plain number, hence the cast before comparing.
  for (const auto& [placement, action] : BY_PLACEMENT)
    if (placement == EnumAdPlacement(event.placement_id)) return action;
  return Unknown;
}

EnumResourceGameAction OfMesaMilestone(const EventMesaMilestone& event) {
  for (const auto& [type, action] : BY_MINI_EVENT)
    if (type == EnumMesaType(event.mesa_id)) return action;
  return MesaMilestone;
}

EnumResourceGameAction OfPayment(const EventBillingPayment& event) {
  // The offer id is read from the runtime type of the event. For any other payment event the
  // pointer cast gives null instead of throwing, and the payment counts as BuyCoins.
  const auto* const made_here = dynamic_cast<const EventBillingPayment_Runtime*>(&event);
  return made_here && made_here->special_offer_proto_id == PROTRACTED_FAIL_OFFER_ID ? OfferProtractedFail : BuyCoins;
}

// Not const, because AddResourceActions adds to it. Several events may share an action, as
// EventMonthlyDay and EventDailyReward do with LoginDailyBonus, so an action doesn't lead back to
// one event. The row for EventM3CorrectReward asks StatsUtil about the present level rather than
// the event, so that event has to be mapped while its level is still the current one. C++ leaves
// the order of globals between source files open, so rows shouldn't be added from another file's
// global initializer.
EventTable<EnumResourceGameAction> BY_EVENT{
    On<EventMonthlyDay>(LoginDailyBonus),
    On<EventCollectionJokerTokensToJokers>(CollectionJokerTokensToJokers),
    On<EventCollectionReplaceCards>(CollectionReplaceCards),
    On<EventCollectionReplaceDuplicates>(CollectionReplaceDuplicates),
    On<EventCollectedCollection>(CollectedCollection),
    On<EventCollectedCollectionsGroup>(CollectedCollectionsGroup),
    On<EventCollectionsJokerExchange>(CollectionsJokerExchange),
    On<EventDailyReward>(LoginDailyBonus),
    On<EventM3LevelStarted>(LevelStart),
    On<EventM3LevelFinished>([](auto& e) { return e.won ? LevelComplete : LevelLost; }),
    On<EventSpendBooster>([](auto& e) { return IsInstant(e) ? LevelUseBooster : LevelStart; }),
    On<EventTookOnLevelBurningBooster>(LevelHasBurningInstantBooster),
    On<EventPurchaseBooster>([](auto& e) { return IsInstant(e) ? LevelBuyInstantBooster : BuyM3Booster; }),
    On<EventM3CorrectReward>([](auto&) { return StatsUtil::IsBonusLevel() ? LevelBonusComplete : LevelComplete; }),
    On<EventM3BonusLevelReward>(LevelBonusComplete),
    On<EventRewardedAdImpression>(OfAd),
    On<EventQuestReward>(CompleteQuestStoryReward),
    On<EventQuestCompleteTask>(CompleteQuest),
    On<EventTutorial>(Tutorial),
    On<EventPurchaseLives>(BuyLives),
    On<EventClubReceiveGift>(GiftLivesReceive),
    On<EventClubClaimGift>(GiftLivesApply),
    On<EventBillingPayment>(OfPayment),
    On<EventNewsletterReward>(ReadNews),
    On<EventPendingsReward>(ReceivePending),
    On<EventLivesRegenPeriodic>(RegenLives),
    On<EventM3BuyMoves>(BuyM3Moves),
    On<EventM3UseBonusMoves>(LevelUseBooster),
    On<EventCreateClub>(CreateClub),
    On<EventFirstTimeJoinClub>(FirstTimeJoinClub),
    On<EventClubHelpReward>(ClubHelp),
    On<EventTweakerReward>(Debug),
    On<EventGrantTutorialBooster>(AddTutorialM3Booster),
    On<EventPurchaseGood1SpecialOfferThreeSteps>(BuyGood1SpecialOfferThreeSteps),
    On<EventSpecialOfferThreeStepsReward>(CompleteSpecialOfferThreeStepsReward),
    On<EventOfferwallReward>(OfferwallReward),
    On<EventFacebookLoginReward>(FacebookLoginReward),
    On<EventGvntPotAdd>(GvntPotAdd),
    On<EventGvntInstantGrowth>(GvntInstantGrowth),
    On<EventGvntMilestoneReward>(GvntMilestoneReward),
    On<EventGvntGetBurningReward>(GvntGetBurningReward),
    On<EventGvntActivatesBurningReward>(GvntActivatesBurningReward),
    On<EventGvntCurrencyConverted>(GvntReward),
    On<EventGvntInitialCurrencyClaimed>(GvntClaimCurrency),
    On<EventGvntMahjongBonusClaimed>(GvntClaimMahjongBonus),
    On<EventGvntBonusCurrencyClaimed>(GvntClaimBonusCurrency),
    On<EventGvntStartGrowth>(GvntStartProduction),
    On<EventGvntClaimGrowth>(GvntClaimProduction),
    On<EventGvntDecorPurchase>(GvntDecorPurchase),
    On<EventAbsenceReward>(AbsenceReward),
    On<EventSpecialOfferEarn>(EarnSpecialOfferItem),
    On<EventGvntAction>(GvntAction),
    On<EventCustomAction>(CustomAction),
    On<EventGvntForceRemoved>(GvntForceRemoved),
    On<EventGvntStarted>(GvntStarted),
    On<EventGvntFinished>(GvntFinished),
    On<EventGvntSpecialMilestoneReward>(GvntMilestoneSpecialReward),
    On<EventMesaReset>(MesaReset),
    On<EventMesaPurchaseResource>(MesaReset),
    On<EventMesaSpendLive>(MesaSpendLive),
    On<EventMesaRestoreLives>(MesaRestoreLives),
    On<EventMesaMilestone>(OfMesaMilestone),
    On<EventPromoCodeReward>(PromoCodeReward),
    On<EventGvntExchangeReward>(GvntExchangeReward),
    On<EventMysteryBoxOpen>(MysteryBoxOpen),
    On<EventGvntMysteryBoxOpen>(GvntMysteryBoxOpen),
    On<EventMergeFieldItemAdded>(MergeFieldItemAdded),
    On<EventMergeFieldItemRemoved>(MergeFieldItemRemoved),
    On<EventMergeFieldItemMerged>([](auto& e) { return e.auto_ ? MergeFieldItemAutoMerged : MergeFieldItemMerged; }),
    On<EventMergeFieldBonusItemsApplied>(MergeFieldBonusItemsApplied),
    On<EventGlobalQuestTaskComplete>(GlobalQuestTaskComplete),
    On<EventSpecialOfferPurchase>(SpecialOfferPurchaseBonus),
    On<EventSamsungInstallReward>(SamsungInstallReward),
    On<EventCatsMinigameFinish>(CatsMinigameReward),
    On<EventDailyQuestRewardGranted>(DailyQuestRewardGranted),
    On<EventUIM3FailedBubble>(CloseUIM3FailedBubble),
    On<EventM3LevelStartFrom>(M3LevelStartFromUIM3Description),
    On<EventIncLevelSequenceIndex>(IncMesaHoroscopeIndex),
    On<EventFakeStartMesa>(FakeStartMesa),
    On<EventMahjongFieldMakeTurn>(MahjongFieldMakeTurn),
    On<EventMahjongFieldUseHint>(MahjongFieldUseHint),
    On<EventMahjongFieldBuyHintsPack>(MahjongFieldBuyHintsPack),
    On<EventMahjongFieldHintBonusClaimed>(MahjongFieldHintBonusClaimed),
    On<EventGvntIntroTutorialStarted>(GvntIntroTutorialStarted),
    On<EventSpecialOfferClaimReward>(SpecialOfferClaimReward),
};

}  // namespace actions
}  // namespace

void AddResourceActions(std::initializer_list<EventTable<EnumResourceGameAction>::Row> rows) {
  // Changes the one table that all callers share, so the new rows hold for every later
  // MapToAction. An event that had no row before its rows were added was mapped to Unknown, and
  // nothing here goes back to correct that.
  actions::BY_EVENT.Add(rows);
}

EnumResourceGameAction MapToAction(const AnalyticsEvent& event, bool login_mode) {
  // Find may come back empty; Unknown then stands in, so callers get an action for every event. A
  // lost EventM3LevelFinished, for example, gives LevelLost.
  const EnumResourceGameAction action = actions::BY_EVENT.Find(event).value_or(actions::Unknown);
  // Login mode renames a single action: EventLivesRegenPeriodic gives Login with it and RegenLives
  // without it, while LevelComplete stays the same in both. The test comes after the lookup, so it
  // also covers rows added later that map to RegenLives.
  return login_mode && action == actions::RegenLives ? actions::Login : action;
}

}  // namespace game
