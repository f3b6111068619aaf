/*
 * Builds the objects the game needs from the splash screen on, ties them to the save, and takes a
 * loaded save through to a running story. InitBaseGameplayEntities makes the objects, and
 * DestroyBaseGameplayEntities ends their subscriptions and clears what they left in static places.
 * LoadState registers the persistent parts in a fixed order, loads the save, adds the data kept on
 * the device, then picks the story and starts what depends on it. It reaches into clubs_hub,
 * gvnt_hub and idle_mode, so the meta entities must exist before it runs.
 */
#include <algorithm>

#include "account/profile/player_profile.h"
#include "analytics/ab/audience_tagging.h"
#include "analytics/ab_testing.h"
#include "analytics/measurements/lifetime_tracker.h"
#include "analytics/remote_switch.h"
#include "analytics/resource_log/resources_log_reporter.h"
#include "analytics/stats_util.h"
#include "app/failures/anr_supervision_helper.h"
#include "app/root.h"
#include "app/states/loading_hints.h"
#include "battlepass/battle_pass_hub.h"
#include "battlepass/decor/battle_pass_decor_state.h"
#include "clubs/club_gifts_manager.h"
#include "clubs/clubs_hub.h"
#include "common/exception_handling.h"
#include "common/feature_list.h"
#include "common/in_game_events.h"
#include "common/l.h"
#include "common/platform.h"
#include "common/side_activities.h"
#include "competitions/derby/derby_hub.h"
#include "competitions/rainbow_rush/rainbow_rush_hub.h"
#include "competitions/regatta/regatta_hub.h"
#include "competitions/river_rumble/river_rumble_hub.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "competitions/win_streak/win_streak_hub.h"
#include "core/log.h"
#include "events/gvnt_hub.h"
#include "events/mahjong/mahjong_level_sequence_manager.h"
#include "events/merge/items_addition_stack.h"
#include "events/merge/merge_fields_manager.h"
#include "events/progress/gvnt_special_progress.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/flow/level_testing_system.h"
#include "match3/session/m3_assistant.h"
#include "match3/session/m3_conf_repo.h"
#include "match3/session/temporary_boosters.h"
#include "match3/sim/spawning/random.h"
#include "match3/view/motion/vfx_simplification.h"
#include "minievents/mesa_manager.h"
#include "minievents/mesa_scheduler.h"
#include "net/content/dlc_dependencies.h"
#include "progression/collections/collections_manager.h"
#include "progression/daily_quests/daily_quest_system.h"
#include "progression/daily_rewards/daily_rewards.h"
#include "progression/global_quests/global_quest_system.h"
#include "progression/inventory/infinity_stock.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/inventory_hooks.h"
#include "progression/inventory/limits.h"
#include "progression/inventory/stock_regenerators.h"
#include "progression/mail/news.h"
#include "progression/mail/pendings.h"
#include "progression/mail/pendings_handling.h"
#include "progression/mail/promo_code_manager.h"
#include "progression/manufactory.h"
#include "progression/pets.h"
#include "progression/rewards/absence_rewards.h"
#include "records/match3/rules.h"
#include "records/match3/sequences.h"
#include "records/progression/rewards.h"
#include "records/progression/stories.h"
#include "records/progression/story_extras.h"
#include "records/world/presentation.h"
#include "save/client_state_migrations.h"
#include "save/configs.h"
#include "save/saved_rows.h"
#include "save/settings_of.h"
#include "save/user_settings.h"
#include "services/haptics.h"
#include "services/notifications/notifications_manager.h"
#include "services/surveys/feedback_survey_scheduler.h"
#include "shop/ads/ad_impression_log.h"
#include "shop/ads/rewarded_ads_debug_info.h"
#include "shop/billing/payments_history.h"
#include "shop/offers.h"
#include "shop/offers/core/special_offer_reminder.h"
#include "shop/offers/update/update_offer_hub.h"
#include "tutorials/tutorial.h"
#include "ui/loading/loading_tasks.h"
#include "ui/sound/sound.h"
#include "ui/ui.h"
#include "world/characters/character_facts.h"
#include "world/characters/character_state_manager.h"
#include "world/cutscenes/cutscene_decor_manager.h"
#include "world/decor/decor_state.h"
#include "world/festival/festival_zone_registry.h"
#include "world/festival/festive_decor_state.h"
#include "world/idle/activities/competitive_activities_limiter.h"
#include "world/idle/game_mode_idle.h"
#include "world/locations/location_object_manager.h"
#include "world/quests/quest_system.h"
#include "world/scene/world_scene_context.h"
#include "world/state_migrations.h"
#include "world/story/story.h"
#include "world/story/story_items_collection.h"
#include "world/story/story_manager.h"
#include "world/story/story_picker.h"
#include "world/wardrobe/equipment_manager.h"

namespace game {
namespace {

// LoadState looks up the ConfInitialWorldState record by this id and hands its items to
// CheckDefaultItems.
constexpr std::uint32_t INITIAL_WORLD_STATE = 115462295;

// PersistentPart lets the save reach a part of the game that has Load and Save but is no IPersistent itself.
template <class T>
class PersistentPart final : public IPersistent {
 public:
  // Holds only a reference, so the part has to outlive the wrapper. RegisterPersistentStructures
  // throws the wrappers away and makes new ones over the current parts.
  explicit PersistentPart(T& part) : part(part) {}
  void Load(DataGame& state) override { part.Load(state); }
  void Save(DataGame& state) override { part.Save(state); }

 private:
  T& part;
};

// Saves the value inside game_stop_time, which is itself empty at times: CreateReminders sets it
// and DestroyMetaGameplayEntities resets it. Going through G::self on each call means no reference
// to the value is kept across a restart.
class GameStopTimePart final : public IPersistent {
 public:
  void Load(DataGame& state) override {
    // Fills an existing value but does not create one. If game_stop_time is empty when the save is
    // read, the saved number is skipped.
    if (auto& time = G::self->game_stop_time) time->value = state.player.game_stop_time;
  }
  void Save(DataGame& state) override {
    // With no value at hand the state keeps the number it already has, instead of getting a zero.
    if (const auto& time = G::self->game_stop_time) state.player.game_stop_time = time->value;
  }
};

// LoadFromDevice takes over what this device keeps for the player. The game data drops it when another game takes the
// place of theirs: the seasons and races in it are not that one's.
void LoadFromDevice(GameData& game_data, ILocalPersistentBase& feature) {
  game_data.RegisterLocalPersistentStructure(feature);
  feature.LoadFromLocal();
}

}  // namespace

// InitBaseGameplayEntities makes what the splash and the loading screens need already.
void Root::InitBaseGameplayEntities() {
  ConfigureAssetLoaders();
  client_state_migration = std::make_unique<ClientStateMigrations>(*conf, StateMigrations());
  in_game_events = std::make_unique<InGameEvents>();
  tutorial = std::make_unique<Tutorial>();
  // Init takes the events by reference, so in_game_events has to be made first.
  tutorial->Init(*in_game_events);
  user_settings = std::make_unique<UserSettings>();
  // This covers later changes only. The settings in force at the start are applied by the direct
  // call further down, once location_context is there to play music.
  user_settings->OnChange = [this] { ApplyUserSettings(); };
  // The clock is handed over as a function here and below, so each object asks for the time when
  // it needs it.
  infinity_stock = std::make_unique<InfinityStock>(GetTimeStamp);
  player_inventory = std::make_unique<Inventory>(*infinity_stock);
  // The lambda captures the root, so the subscription is kept in base_handlers, which
  // DestroyBaseGameplayEntities clears before anything else.
  base_handlers.push_back(
      player_inventory->events.OnEvent.Subscribe([this](const auto& event) { HandleBoosters(event); }));
  temporary_boosters = std::make_unique<TemporaryBoosters>();

  // limits is dereferenced here but not made in this method, so it must exist beforehand. The same
  // goes for ab_testing and remote_switch in the lines below.
  m3_level_testing_system =
      std::make_unique<M3LevelTestingSystem>(*conf, *limits, GetTimeStamp, CreateGateway<M3LevelTestingSystemAPI>());
  equipment_manager = std::make_unique<EquipmentManager>(*conf);
  m3_levels = std::make_unique<LevelSequenceManager>(*conf, GetTimeStamp, *ab_testing, *remote_switch);
  // The level manager gets a plain pointer while the root stays the owner. The testing system is
  // therefore made first, or this would pass on null.
  m3_levels->testing_system = m3_level_testing_system.Get();
  m3_levels->bonus_levels = std::make_unique<BonusLevels>(*conf, std::make_unique<M3SimpleRandom>(), ab_testing.Get());
  m3_confs = std::make_unique<M3ConfRepo>(*conf);
  m3_assistant = std::make_unique<M3Assistant>(*m3_confs, GetTimeStamp, ab_testing.Get());
  // The assistant's test steers the main sequence only if the audience config names the assistant
  // as its source. With another source main_sequence_ab_test is left as it was.
  if (IsMainM3AudienceSource(EnumM3AudienceSource::M3Assistant))
    m3_levels->main_sequence_ab_test = m3_assistant->ab_test();

  // The registration stamp comes through a callback, because this runs before the save is loaded
  // and a value read now could be out of date later.
  news = std::make_unique<News>(
      GetTimeStamp, SettingsOf<ConfNews>(*conf, "@news"), [this] { return GetRegStamp(); }, Platform::IsEditor(),
      Platform::Get, L::language);
  base_handlers.push_back(news->OnGetNewsReward.Subscribe([this](const auto& items) { GrantNewsletterReward(items); }));
  pendings = std::make_unique<Pendings>();
  base_handlers.push_back(pendings->OnGetPendingReward.Subscribe(PendingsHandling::GrantPendingReward));
  PendingsHandling::SetLogger([](const std::string& text) { Log::ErrorRemote(text).Forget(); });
  // The logger is static and would survive the root's objects. Putting its removal among the
  // subscriptions lets one clear of base_handlers take it away as well.
  base_handlers.emplace_back([] { PendingsHandling::SetLogger(nullptr); });
  loader = std::make_unique<LoadingTasksManager>(*loader_tasks);
  // These three storages belong to their classes, not to the root. DestroyBaseGameplayEntities
  // leaves them alone; the assignment here is what replaces those of an earlier run.
  DecorState::storage = std::make_unique<DecorState::Storage>();
  FestiveDecorState::storage = std::make_unique<FestiveDecorState::Storage>(*conf, *player_inventory);
  BattlePassDecorState::storage = std::make_unique<BattlePassDecorState::Storage>(*conf);
  location_objects = std::make_unique<LocationObjectManager>();
  character_states = std::make_unique<CharacterStateManager>();
  cutscene_decor_states = std::make_unique<CutsceneDecorManager>();
  // The context is built on the loader, the character states and the cutscene decor, so it comes
  // after all three.
  location_context = std::make_unique<WorldSceneContext>(*conf, *loader, *character_states, *cutscene_decor_states);
  // The mode is set before ApplyUserSettings, which may start music at once and should find the
  // loading mode already chosen.
  location_context->bgm.SetMode(BackgroundMusicManager::Mode::Loading);
  ApplyUserSettings();

  // The hints ask for a tutorial's state through the callback, so they see what the save brings in
  // later and not the state of this moment.
  loading_hints = std::make_unique<LoadingScreenHintsManager>(
      SettingsOf<ConfLoadingScreenHints>(*conf, "@tutorial/loading_screen_hints"),
      [this](std::uint32_t id) { return tutorial->GetTutorialState(id) == EnumTutorialState::Complete; });
  manufactory = std::make_unique<Manufactory>();
  pets = std::make_unique<Pets>();
  character_facts = std::make_unique<CharacterFacts>(*conf);
  daily_rewards = std::make_unique<DailyRewards>(*conf, SettingsOf<ConfDailyRewards>(*conf, "@daily_rewards"),
                                                 *m3_levels, *player_inventory);
  m3_vfx_simplification = std::make_unique<M3VFXSimplification>();
  m3_vfx_simplification->AddRules(conf->Get<M3ConfRules>("@m3/rules").vfx_replacements);
  // The supervisor is set up only if the config enables it.
  if (const auto& watchdog = SettingsOf<ConfANRSupervisor>(*conf, "@dev/anr_supervisor"); watchdog.enabled)
    ANRSupervisionHelper::SetupANRSupervisor(watchdog);
  // Set last. DestroyBaseGameplayEntities does nothing until this is true, so it does not touch
  // members that were not made.
  base_gameplay_entities_inited = true;
}

// Takes back effects that replacing the objects would not undo: subscriptions, item ids, sounds,
// vibrations and metrics. Most objects themselves stay alive until the next
// InitBaseGameplayEntities assigns new ones. A second call in a row returns at once.
void Root::DestroyBaseGameplayEntities() {
  if (!base_gameplay_entities_inited) return;
  // Goes first, so that nothing done below can call back into the root.
  base_handlers.clear();
  InventoryItem::ResetIds();
  equipment_manager->Reset();
  Sound::StopAll();
  Haptics::StopAll();
  m3_vfx_simplification.Reset();
  ab_audience_tagging->Reset();
  StatsUtil::WithdrawMetrics();
  m3_levels->Reset();
  base_gameplay_entities_inited = false;
}

// The steps build on one another: the parts must be registered before the load can fill them, and
// the device data and the story need the loaded state. A warning about the save does not stop the
// method; it goes on with whatever game_data holds.
void Root::LoadState() {
  RegisterPersistentStructures();
  const GameData::LoadOrCreateResult loaded = game_data->TryLoadOrCreateNew();
  // Shows one warning at most. An error that may pass is tested before the general case, since
  // otherwise it would be reported as a local save problem. The last branch needs three things
  // together: no error, a newly created game, and an old save that was kept aside.
  if (game_data->blocking_error.MayPass())
    ShowSaveOutOfReachWarning();
  else if (!game_data->blocking_error.IsOk())
    ShowLocalSaveIssueWarning({.local_err = game_data->blocking_error});
  else if (loaded.status == GameData::LoadOrCreateStatus::NEW && !game_data->kept_aside.empty())
    ShowUnreadableSaveWarning();
  // Runs for loaded games as well as new ones, and after the load, so the check sees the items the
  // save has brought.
  player_inventory->CheckDefaultItems(conf->Get<ConfInitialWorldState>(INITIAL_WORLD_STATE).items);
  ExceptionHandling::UpdateCrashReportingMetadata();
  ProvideMetrics();
  LoadLocalData();
  PickStory();
  AfterGameLoaded();
  SetupM3AudienceTagging();  // last: only now has the story named its levels
}

// Registers a part directly if it is an IPersistent, and otherwise through a PersistentPart. A
// part that belongs to a side activity gets a FencedPart around that. Such a part without the
// interface thus adds two entries to persistent_parts, the outer one referring to the inner.
template <class T>
void Root::AddPersistentStructure(T& part) {
  IPersistent* structure = nullptr;
  if constexpr (std::is_base_of_v<IPersistent, T>)
    structure = &part;
  else
    structure = persistent_parts.emplace_back(std::make_unique<PersistentPart<T>>(part)).get();
  // The owner is found by the address of the part itself, not of its wrapper. The entries are held
  // by pointer, so a growing persistent_parts does not move the wrapper that structure refers to.
  if (auto [activity, saved] = side_activities->FindOwner(&part); activity)
    structure = persistent_parts.emplace_back(std::make_unique<FencedPart>(*structure, activity, saved)).get();
  game_data->RegisterPersistentStructure(*structure);
}

// Loading and saving follow this order: later parts read what earlier ones have taken over.
void Root::RegisterPersistentStructures() {
  // game_data refers to the wrappers, so it has to let go of them before persistent_parts.clear()
  // destroys them.
  game_data->UnregisterPersistentStructures();
  game_data->UnregisterLocalPersistentStructures();
  persistent_parts.clear();
  // The fold over the comma runs from left to right, so the order of the arguments is the order of
  // registration. Each pointer is dereferenced without a test, so all of them must be set by now.
  const auto add = [this]<class... T>(const Owned<T>&... parts) { (AddPersistentStructure(*parts), ...); };
  // client_state_migration leads, so it gets at the state before the parts that read it.
  add(client_state_migration, user_settings, limits, resource_log, player_inventory, equipment_manager, player_profile,
      ab_testing, story_picker, DecorState::storage, FestiveDecorState::storage, BattlePassDecorState::storage,
      player_lives, booster_lives, infinity_stock, mesa_manager);
  // idle_mode points at a component that Owner() holds and is not an Owned, so it cannot go
  // through add.
  AddPersistentStructure(*idle_mode);
  add(location_objects, character_states, cutscene_decor_states, tutorial, paid_coins, items_history, billing_history,
      pendings, pets, character_facts, daily_rewards, news, special_offers);
  // The gifts and invites are members of the hub and are registered each on its own; making a new
  // hub therefore calls for registering again.
  AddPersistentStructure(clubs_hub->gifts);
  AddPersistentStructure(clubs_hub->invites);
  add(ads_debug_info, ads_impression_log, tmnt_hub, rainbow_rush_hub, regatta_hub, win_streak_hub, collections,
      special_offer_reminder);
  // persistent_parts owns this one, which keeps the reference in game_data good until the next
  // registration clears the list.
  persistent_parts.push_back(std::make_unique<GameStopTimePart>());
  game_data->RegisterPersistentStructure(*persistent_parts.back());
  add(notifications, manufactory, gvnt_progress, gvnt_special_progress, battle_pass_progress, battle_pass_hub,
      promo_codes, merge_fields_manager, mahjong_level_sequence_manager);
  AddPersistentStructure(*gvnt_hub->items_addition_stack);
  add(club_gifts_manager, global_quests, daily_quests, festival_zones, m3_assistant, m3_level_testing_system, derby_hub,
      lifetime, dlc_dependencies, survey_schedule, river_rumble_hub);
}

// Runs after the save has been read, because both absence updates use the stop time that
// GameStopTimePart took from it.
void Root::LoadLocalData() {
  const auto load = [this](ILocalPersistentBase& feature) { LoadFromDevice(*game_data, feature); };
  // The activities load in two passes. This one, with false, comes before there is a story;
  // PickStory makes the one with true after the levels are set up.
  side_activities->LoadFromDevice(false, load);
  load(*absence_rewards);
  // The value is read without a test, so game_stop_time must have been set by CreateReminders.
  absence_rewards->UpdateLastAbsenceTime(game_stop_time->value);
  m3_assistant->UpdateLastAbsenceTime(game_stop_time->value);
}

void Root::PickStory() {
  // Only a pointer is kept; the story stays with story_picker. DestroyMetaGameplayEntities clears
  // the pointer before the picker disposes of its stories.
  main_story = &story_picker->PickMainStory();
  // Set before the chapter starts, so that progress reported during the start is saved too.
  main_story->manager->OnProgress = [this] { SaveStateAsync().Forget(); };
  main_story->SetupLevels();
  main_story->AutoStartChapter();
  idle_mode->SetQuests(quests());
  side_activities->LoadFromDevice(true, [this](auto& feature) { LoadFromDevice(*game_data, feature); });
  // The collection is built on the chosen story, so it is made after the pick and dropped before
  // the stories are.
  story_collection = std::make_unique<StoryItemsCollection>(
      *conf, SettingsOf<ProtoStoryItemsCollection>(*conf, "@collection/story_items"), *main_story);
}

void Root::AfterGameLoaded() {
  mesa_manager->scheduler->AfterGameLoaded();
  // These flags are static and outlive a restart, so each load sets them again from the feature
  // list.
  UI::FEATURE_WAIT_TYPE = feature_list->IsEnable(EnumFeature::UI_WAIT_TYPE);
  UI::FEATURE_ATTENTION = feature_list->IsEnable(EnumFeature::UI_ATTENTION);
  competitive_activities_starting_limiter->enabled =
      feature_list->IsEnable(EnumFeature::COMPETITIVE_ACTIVITIES_LIMITER);
  idle_mode->InitAfterGameLoad();
}

bool Root::IsMainM3AudienceSource(EnumM3AudienceSource source) const {
  return SettingsOf<ConfM3Audience>(*conf, "@audience").source == source;
}

// story_picker calls this for the stories it creates. location_context, idle_mode and m3_levels
// are passed as plain pointers and must be made before that.
std::unique_ptr<Story> Root::CreateStoryInstance(const ProtoStory& proto) {
  auto story = std::make_unique<Story>(*conf, proto);
  auto system = std::make_unique<QuestSystem>(*in_game_events, *player_inventory, *conf);
  // Has to come before Setup, since the move leaves system empty.
  if (proto.debug_quest_remote_logs) system->SetDebugRemoteLogFunc(LogErrorRemoteWithStack);
  story->Setup(std::move(system), location_context.Get(), idle_mode.Get(), m3_levels.Get());
  return story;
}

QuestSystem* Root::GetCurrentQuestSystem() const {
  return quests();
}

// Called once during the base setup and again on each change of a setting, so it must bear being
// repeated.
void Root::ApplyUserSettings() {
  const bool music = user_settings->IsEnabled(EnumUserSetting::EnableMusic, true);
  Sound::ApplySettings(music, user_settings->IsEnabled(EnumUserSetting::EnableSounds, true));
  Haptics::ApplySettings(user_settings->IsEnabled(EnumUserSetting::EnableVibrations, true));
  // location_context is tested because OnChange is connected before the context is made. The test
  // for playing music keeps a change of, say, the vibration setting from starting the track again.
  if (music && location_context && !location_context->bgm.IsPlaying()) location_context->bgm.PlayRelevantMusic();
}

}  // namespace game
