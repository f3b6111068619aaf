#include "script/binding/auto_bindings.h"

#include <algorithm>

#include "records/registry.h"
#include "script/binding/native.h"
#include "script/binding/record_classes.h"

namespace game {
namespace {

// The groups list their names in the order of definition. A class stands behind the one that it derives from.
constexpr std::string_view groups[VEXA_AutoBindings_DLL::COUNT] = {
    "EnumServerError EnumRpcError EnumStat",  // 0
    "EnumLanguage EnumPlatform EnumPlatformBit EnumClientIdentity",
    "EnumInGameEvent EnumStock EnumResourceGameAction EnumQuestState",
    "EnumQuestStoryNodeRole EnumCharacterIdleBehaviour EnumTutorialState EnumTutorialType",
    "EnumTutorialKind EnumTutorialBubbleAvatar EnumQuestActionKind M3Event",
    "EnumUserSetting M3HintDirection EnumBillingInitResult EnumBillingPaymentResult",
    "EnumBillingPaymentProcessingStep EnumPlayerRFMCategory EnumClientPaymentStatus EnumBillingTableGrade",
    "EnumBillingGoodsGroup EnumSceneTransitionMode EnumStoryEvent EnumNewsStatus",
    "EnumPendingStatus EnumPendingPurpose EnumPetStatus",
    "EnumPlayerAvatar EnumPlayerAvatarFrame EnumSociety EnumDailyRewardState",
    "EnumDailyRewardType EnumSpecialOfferGroup EnumSpecialOfferState EnumABTestClientStatus",  // 10
    "EnumQAUserRole EnumQAUserIdentity EnumLimit EnumAnalyticsUserMetric",
    "EnumAnalyticsPlayerCohort EnumAdPlacement EnumAdPlacementStatus EnumAdOfferwallRewardStatus",
    "EnumTechSupportPlacement EnumNotificationChannel EnumLocalNotification EnumExtFilesTrack",
    "EnumAssetBundleCompression EnumTechSupportOperator EnumFileDownloadMethod EnumInsiderUserRole",
    "EnumInsiderUserActionType EnumRainbowActivationType EnumTmntType EnumTmntMedal",
    "EnumTmntStatus EnumTmntIndividualLeague EnumRushStatus EnumWinStreakStatus",
    "EnumWinStreakType EnumWinStreakPublicType EnumWinStreakPersonalType EnumM3LevelSequenceIterator",
    "EnumUserAcquisitionCohort EnumUserAcquisitionKind EnumUserAcquisitionServerState EnumGvntType",
    "EnumGvntStatus EnumGvntPotStatus EnumGvntFlower EnumMachineTag",
    "EnumFestiveDecorSlot EnumGeoSocietyHideableObject EnumBattlePassDecorSlot EnumCameraBoundsStage",  // 20
    "EnumFeedbackSurveyArg EnumFeedbackSurveyStatus EnumTutorialTag EnumMesaState",
    "EnumMesaStatus EnumMesaType EnumMesaUIEvent EnumCollectionsStep",
    "UIM3FailedBubbleItemType EnumBattlePassType EnumBattlePassStatus EnumBattlePassRewardState",
    "EnumBattlePassRewardsPartVersion EnumBattlePassRewardType EnumDerbyStatus EnumDerbyAudience",
    "EnumRaceStatus EnumPromoCodeStatus EnumPromoCodeRewardState EnumRandomSeedGroup",
    "EnumMergeFieldTag EnumMahjongFieldTag EnumItemAdditionStackTag EnumClubGiftType",
    "EnumMesaJigsawTheme EnumCharacter EnumTap EnumDressVariant",
    "EnumM3SeqABTestAudienceTag EnumGlobalQuestState EnumGlobalQuestTaskKind EnumGlobalQuestTaskTag",
    "EnumGlobalQuestTaskGeneratorKind EnumLocationThemeStatus EnumLocationTheme EnumGvntQuestTutorialMask",
    "EnumTimeUnit EnumProgressBarType EnumM3AudienceSource EnumIntraTeamTmntProgress",  // 30
    "EnumAnnouncementSubjectType EnumAnnoucementConditionType EnumServerNotification EnumServerNotificationGroup",
    "EnumBonusLevelState EnumSideActivityOnboardingStep EnumMaterialManagerTag EnumFestivalZone",
    "EnumAccountDeletingStatus EnumGvntPlayerPurpose UIM3FailedBubbleWndType EnumProtractedFailWndType",
    "EnumWndType UIM3FailedBubbleAction UIBankWidgetAction UIBankWidgetType",
    "M3TestingSystemOwner StoryLockState EnumBillingAPI EnumVibration",
    "EnumScreenFunnel EnumLifetimeMetric EnumDLCBundleStatus EnumSplashScreenType",
    "EnumSplashScreenLogoPosition EnumRemoteOfferState EnumStoryItemIconFit EnumCameraEffect",
    "EnumAccountTransferCodeState EnumDayOfWeek EnumFeature EnumFeatureState",
    "EnumUIAttentionGroup EnumLocationRoomLoadingLaziness EnumIconPlace",
    "EnumLocation EnumUpdateOfferType EnumMesaCheckpointsLivesRecoveryKind EnumMesaCheckpointsRewardsClaimPoint",  // 40
    "EnumMesaCheckpointsRewardsLossKind EnumIconDisplayMode EnumFBSAnalyticsEvent EnumAFAnalyticsEvent",
    "EnumRegattaStatus EnumRegattaRoundStatus EnumRegattaJoinRoundStatus EnumRegattaLeaveRoundStatus",
    "EnumABTestTag EnumCollectionStatus CollectionItemType CollectionGroupType",
    "CollectionGroupBackground CollectionCardBackground CollectionGroupPattern EnumActivityType",
    "M3Dir M3MatchMode M3Plane M3Tilemap",
    "M3Mechanics M3GoalsIds M3Chips M3RegularChips",
    "M3TargetChips M3ChipsCat M3CompassDir M3ChipsPaint",
    "M3ChipsBirds M3TrashChips M3LinkChips M3BombChips",
    "M3MultiColorChips M3UmbrellaChips M3Icebomb1Chips M3Icebomb2Chips",
    "M3MultiCellChips M3Curtains M3InvaderChips M3SourceSpawn",  // 50
    "M3SpawnType M3ExtraSpawnType M3SpawnIcon M3ChipsLayered",
    "M3ChipsBlocker M3ChipsBlocked M3ChipsRider M3ChipsConversions",
    "M3Mats M3Covers M3Walls M3Belts",
    "M3Barriers M3Portals M3Spawners M3DamageSourceType",
    "M3DamageType M3DamageResponse M3GoalType M3GoalTypeBarrierList",
    "M3GoalAnimType M3GoalChips M3GoalCollectChips M3GoalTags",
    "M3GoalRemoveAllTargets M3CertainRandomChips M3LevelSpecificsType M3LevelOfDifficulty",
    "M3BoosterType M3BoosterUseType M3InstantBoosters M3LinkDirection",
    "M3MarkerType M3WinStreakType M3AssistantType CutsceneWrapMode",
    "CutscenePostPlaybackState CutscenePostPlaybackCustomizationState CutsceneTransformApplyMode "
    "CutsceneDialogType",  // 60
    "CutscenePoint ConfVEXA ItemAmount ConfBase",
    "ConfUI ConfBillingItemRef ClubType ClubFlag",
    "CutsceneCustomizationHand ProtoBattlePassMainUICharacter ConfBattlePassVipAd ProtoBattlePassMainUIPodium",
    "ProtoEntry ProtoBattlePass ConfBattlePassDemo ConfSeasons",
    "TweenFuncType M3ActionType M3ConfSounds M3ConfGoalEventHandler",
    "M3Damage M3ConfPos M3ConfPrecalcGoals M3ChipSpawnSpec",
    "M3ConfChip M3ConfCover M3ConfDirectionalVFX M3ConfBlocker",
    "M3ConfBlocked M3ConfBarrier M3ConfCurtain M3EventType",
    "Operator M3ConfBooster EnumRiverRumbleStatus EnumRiverRumbleSequence",
    "ConfRiverRumbleWinnersDistribution ConfRiverRumbleAvatarsForRemainingPlayers "
    "ConfRiverRumbleAvatarsDistribution ProtoRiverRumble",  // 70
    "EnumOakStatsEvent RpcErrorRestoreGame RpcErrorSaveGame RpcErrorAddIdentity",
    "Error_CLUB_MAKE Error_CLUB_JOIN Error_CLUB_JOIN_PRIV",
    "Error_CLUB_SAY EnumTmntPromotion",
};

void define(GlobalScope& globs, std::string_view name) {
  if (const EnumTable* table = FindEnum(name)) return RegisterEnum(globs, *table);
  const RecordTable* record = FindRecord(name);
  if (!record) throw Error("no enumeration or record " + std::string(name) + " to bind");
  RegisterRecordClass(globs, *record);
}

}  // namespace

void VEXA_DLL_AutoBindings::Register(GlobalScope& globs) {
  for (int group = 0; group < VEXA_AutoBindings_DLL::COUNT; ++group) VEXA_AutoBindings_DLL::Register(group, globs);
}

void VEXA_AutoBindings_DLL::Register(int group, GlobalScope& globs) {
  std::string_view names = groups[group];
  while (!names.empty()) {
    const std::string_view name = names.substr(0, names.find(' '));
    define(globs, name);
    names.remove_prefix(std::min(names.size(), name.size() + 1));
  }
}

}  // namespace game
