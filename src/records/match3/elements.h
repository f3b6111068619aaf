// Stands for the headers that the schema compiler makes; goes with its arrival.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/engine_ns.h"

namespace game {

// The values are ids, neither dense nor in order, so they can't index an array or be looped over
// as a range. They are positive and fit both std::int32_t and the std::uint32_t chip fields
// further down, so a cast between the two keeps the number. 0 is clear, which is also what a
// zeroed field holds.
enum class M3Chips : std::int32_t {
  clear = 0,
  random = 159587649,
  empty = 149856411,
  green = 173571093,
  red = 20043541,
  blue = 152790968,
  pink = 266541332,
  yellow = 152369935,
  cyan = 17824785,
  box = 34681458,
  plate = 182865318,
  stack_of_plates = 192896741,
  key = 165835097,
  flower = 17201424,
  chain = 103514130,
  chain_mirror = 37876280,
  jelly = 168633071,
  ice = 109310110,
  gift = 130928691,
  candle = 47307072,
  fan_red = 4705389,
  fan_cyan = 259027716,
  rocket = 158564410,
  bbomb = 203671966,
  vbomb = 144508370,
  hbomb = 108834744,
  rainbow = 4153540,
  super_rainbow = 105916447,
  tray = 150880180,
  lyre = 223856470,
  lyre_note = 72057805,
  candy_jar = 251912449,
  candy = 86370893,
  random_1 = 220370293,
  random_2 = 78621104,
  random_3 = 64273907,
  random_4 = 129355834,
  foam = 107133260,
  feather = 99200788,
  pillow = 264630631,
  crystalyzer = 97991665,
  paint_tray_3x1 = 27253688,
  paint_tray_2x1 = 20890305,
  birds = 259889572,
  mouse = 77815192,
  mouse_hole = 203259574,
  box_with_ring = 156916201,
  cuckoo_clock = 268228540,
  music_box = 215706882,
  ring = 99382431,
  bowknot = 169073011,
  bowknot_violet = 204595850,
  bowknot_ribbon = 126361439,
  bowknot_unlink = 7588332,
  bobbin = 217835229,
  bobbin_line = 34356751,
  bobbin_turn_l = 63418720,
  bobbin_turn_r = 130361475,
  cat = 238292662,
  cat_green = 246509973,
  cat_red = 233729156,
  cat_blue = 248454097,
  cat_pink = 137848189,
  cat_yellow = 77107490,
  cat_cyan = 115048568,
  cat_end = 46351931,
  compass = 171013116,
  curtain = 187083537,
  bookcase = 164015039,
  book = 146262794,
  cookies_jar_1x2 = 233405292,
  cookies_jar_2x1 = 226894248,
  umbrella_blue = 22251383,
  umbrella_cyan = 155655390,
  umbrella_green = 33287124,
  umbrella_pink = 128711131,
  umbrella_red = 236501597,
  umbrella_yellow = 92056254,
  icebomb1_blue = 115710274,
  icebomb1_cyan = 250675947,
  icebomb1_green = 119511529,
  icebomb1_pink = 1959918,
  icebomb1_red = 11774505,
  icebomb1_yellow = 222429917,
  icebomb2_blue = 176471193,
  icebomb2_cyan = 43001648,
  icebomb2_green = 107148176,
  icebomb2_pink = 209502773,
  icebomb2_red = 226084583,
  icebomb2_yellow = 76199471,
  coin = 77312621,
};

// curtain has the same number as M3Chips::curtain, so a cast between the two enums keeps its
// meaning. Change one and the other must follow.
enum class M3Curtains : std::int32_t {
  clear = 0,
  curtain = 187083537,
};

// Flags: the values other than NONE are single bits, so several kinds fit in one value. MATCH |
// BOMB_DIRECT is 1 | 4 = 5, which has no enumerator of its own but is a valid value, as the
// underlying type is fixed. A new kind needs the next free bit, 128.
enum class M3DamageType : std::int32_t {
  NONE = 0,
  MATCH = 1,
  COLLATERAL_MATCH = 2,
  BOMB_DIRECT = 4,
  COLLATERAL_BOMB = 8,
  SYSTEM = 16,
  COLLATERAL_TEAR = 32,
  DESTROY_DIRECT = 64,
};

// Numbered like flags, but the operators at the end of the header take M3DamageType only, so these
// don't combine without casts.
enum class M3DamageResponse : std::int32_t {
  NONE = 0,
  HIT = 1,
  ABSORB = 2,
};

enum class M3GoalTags : std::int32_t {
  none = 0,
  letter = 1,
  bomb = 2,
  paint = 3,
  coil = 4,
  cookie = 5,
  chain = 6,
};

// There is no neutral value here: 0 is REMOVE, so a goal whose type was left out counts as REMOVE.
enum class M3GoalType : std::int32_t {
  REMOVE = 0,
  FILL_MAT = 1,
  REMOVE_ALL = 2,
  REMOVE_TAG = 3,
  COLLECT = 4,
};

// Numbered differently from M3Dir, so a cast between them turns directions around: RIGHT is 2
// here, while 2 in M3Dir is LEFT.
enum class M3HintDirection : std::int32_t {
  SELF = 0,
  TOP = 1,
  RIGHT = 2,
  BOTTOM = 3,
  LEFT = 4,
};

// The zero is REGULAR and not NONE, so a chip takes part in matching as REGULAR unless its record
// says otherwise.
enum class M3MatchMode : std::int32_t {
  REGULAR = 0,
  CHILD = 1,
  NONE = 2,
};

// The zero is background, while clear is 3. A field of this type needs an explicit initialiser to
// start out as clear, as M3ConfChip::tilemap has.
enum class M3Tilemap : std::int32_t {
  background = 0,
  mat = 1,
  jelly = 2,
  clear = 3,
  honey = 4,
  tutorial = 5,
  honey_outline = 6,
};

enum class M3AssistantType : std::int32_t {
  None = 0,
  ByMissedDays = 1,
  ByLosses = 2,
  Combo = 3,
};

enum class M3LevelOfDifficulty : std::int32_t {
  Normal = 0,
  Hard = 1,
  VeryHard = 2,
};

// A numbering of its own: rainbow is 2 here and 4153540 in M3Chips, so chips and icons need a
// mapping and not a cast.
enum class M3SpawnIcon : std::int32_t {
  clear = 0,
  def = 1,
  rainbow = 2,
  rocket = 3,
  bbomb = 4,
  hbomb = 5,
  vbomb = 6,
  some_bombs = 7,
  hbomb_rocket = 8,
  vbomb_rocket = 9,
  plate = 10,
  bbomb_hbomb = 11,
  bbomb_plate = 12,
  bbomb_rocket = 13,
  bbomb_vbomb = 14,
  hbomb_plate = 15,
  hbomb_vbomb_plate = 16,
  hbomb_vbomb_rocket = 17,
  rocket_plate = 18,
  vbomb_hbomb = 19,
  vbomb_plate = 20,
  cats_paw = 21,
  box_with_ring = 22,
  compas = 23,
  book = 24,
  keys = 25,
  icebomb = 26,
  music_box = 27,
};

// 0 is DOWN, so a cell without a stated gravity falls down. NONE is 4 and has to be set on
// purpose.
enum class M3Dir : std::int32_t {
  DOWN = 0,
  UP = 1,
  LEFT = 2,
  RIGHT = 3,
  NONE = 4,
};

enum class M3Covers : std::int32_t {
  clear = 0,
  web = 58458845,
  smoke = 240727102,
};

enum class M3Mats : std::int32_t {
  clear = 0,
  carpet = 37925772,
};

enum class M3Belts : std::int32_t {
  clear = 0,
  generic = 39232813,
  cat_belt = 92461380,
};

enum class M3ChipsBlocker : std::int32_t {
  clear = 0,
  glass = 144139772,
  stone_tiles = 152123871,
  honey = 69201358,
};

// Shares its names and numbers with M3Chips: box is 34681458 in both, for instance. A layer can
// thus be cast to the chip of the same name, as long as the two lists are kept equal.
enum class M3ChipsLayered : std::int32_t {
  clear = 0,
  chain = 103514130,
  chain_mirror = 37876280,
  jelly = 168633071,
  ice = 109310110,
  box = 34681458,
  mouse_hole = 203259574,
};

// Has no value but clear. The fixed underlying type still lets a field hold another number, and
// the reader in meta.cpp stores an enum's number without comparing it with the enumerators.
enum class M3ChipsRider : std::int32_t {
  clear = 0,
};

enum class M3ChipsBlocked : std::int32_t {
  clear = 0,
  letter_2x1 = 37280846,
  letter_3x1 = 62260110,
  letter_3x2 = 171654987,
  letter_4x2 = 50342600,
  letter_4x3 = 75185803,
  letter_5x3 = 100000075,
  letter_5x4 = 26512514,
  letter_2x1v = 267755988,
  letter_3x1v = 72412603,
  letter_3x2v = 258430648,
  letter_4x2v = 201310007,
  letter_4x3v = 71160841,
  letter_5x3v = 261658726,
  letter_5x4v = 222593823,
};

enum class M3Portals : std::int32_t {
  clear = 0,
  for_keys = 210966518,
  entrance = 83030634,
  exit = 80246951,
};

enum class M3Walls : std::int32_t {
  clear = 0,
  generic = 165432907,
  armored = 196666317,
};

enum class M3Barriers : std::int32_t {
  clear = 0,
  barrier = 150329024,
};

// The numbers skip 3, so don't treat the range from 0 to 17 as complete.
enum class M3LevelSpecificsType : std::int32_t {
  None = 0,
  SetDefaultRocketTargets = 1,
  SetSpawnerForGift = 2,
  SetSettingsPaintTray = 4,
  SetSettingsBoxWithRing = 5,
  BowknotRibbonLink = 6,
  SetSpawnChipForLayer = 7,
  SetSettingsMarker = 8,
  RandomRingInBox = 9,
  AddBurningBoosters = 10,
  SetDirCompass = 11,
  SetCatCharge = 12,
  SetSettingsCookiesJar = 13,
  SetSettingsBirds = 14,
  BobbinLink = 15,
  SetSettingsUmbrella = 16,
  SetSettingsCandyJar = 17,
};

// The type of the script fields in the records below, and of ItemAmount::condition. It is two
// plain numbers, held by value, and both are 0 where a record names no script.
struct ConfVEXA {
  std::uint32_t mod_id = 0;
  std::uint32_t fn = 0;
};

// The common head of the records that have an id and a text id. The virtual destructor lets a
// derived record be deleted through a ConfBase pointer. Declaring it also leaves ConfBase without
// a move of its own, so moving a derived record still copies id and strid.
struct ConfBase {
  virtual ~ConfBase() = default;
  std::uint32_t id = 0;
  std::string strid;
};

struct ItemAmount {
  std::uint32_t proto_id = 0;
  // An entry that gives no more than proto_id stands for one item.
  std::int64_t amount = 1;
  ConfVEXA condition;
};

// The pair that LocalisedText takes: one text, and a list beside it. If both are filled and a
// language is loaded, I18NPick uses the single text and ignores the list.
struct ConfLocalizableString {
  std::string _text;
  std::vector<std::string> __text;
};

struct M3ConfPos {
  std::int32_t x = 0;
  std::int32_t y = 0;
  // Compares x and y. C++20 derives != from it as well; there is no ordering, so a position can't
  // be the key of a std::map without a comparer.
  bool operator==(const M3ConfPos&) const = default;
};

// Wraps one list so that damage_sounds can be a list of lists. A field in the tables is a single
// value or one list of items, and a list inside a list has to go through a record such as this.
struct M3ConfSounds {
  std::vector<std::string> sounds;
};

struct M3ConfPrecalcGoals {
  // A bare number and not an M3GoalType, so the compiler won't catch a value of another enum put
  // here.
  std::uint32_t type = 0;
  std::int32_t amount = 1;
};

// With the defaults type is NONE, and type & anything then gives NONE: such an entry matches no
// kind of damage in a flag test, although its life is 1.
struct M3Damage {
  M3DamageType type = M3DamageType::NONE;
  std::int32_t life = 1;
};

struct M3ConfGoalEventHandler {
  std::vector<M3GoalType> applicable_goal_events;
  std::vector<M3Chips> applicable_goal_chips;
  ConfVEXA handler_script;
};

struct M3ChipSpawnSpec {
  M3Chips type = M3Chips::clear;
  std::int32_t health = 0;
  // An M3Chips value, not an M3ChipsBlocker one, in spite of its name; the two enums have
  // different numbers.
  M3Chips block = M3Chips::clear;
  std::int32_t block_health = 0;
};

struct M3ConfDirectionalVFX {
  M3HintDirection dir = M3HintDirection::SELF;
  std::string prefab;
};

// The settings of one kind of chip, shared by its instances; what differs from cell to cell stands
// in M3ConfLevelCell. The initialisers are part of the data format: an optional field that is
// absent from the data keeps the value given here, so changing a default changes the records that
// leave the field out.
struct M3ConfChip : ConfBase {
  std::string prefab;
  std::string on_replace_sound;
  std::string fly_to_goal_sound;
  std::vector<M3ConfSounds> damage_sounds;
  M3MatchMode match_mode = M3MatchMode::REGULAR;
  std::int32_t max_life = 1;
  std::int32_t restore_life = 0;
  std::int32_t width = 1;
  std::int32_t height = 1;
  bool is_still = false;
  // One of the flags that start out true, with full_destroy_direct, can_be_replaced,
  // apply_common_dmg_script, with_damage_cooldown and spred_invaders. Data has to name these to
  // switch them off; the other flags have to be named to switch them on.
  bool is_user_interactive = true;
  bool full_destroy_direct = true;
  ConfVEXA bomb_script;
  ConfVEXA dmg_script;
  ConfVEXA can_dmg_script;
  ConfVEXA after_turn_script;
  ConfVEXA first_tick_script;
  ConfVEXA precalc_goals_script;
  std::vector<M3ConfGoalEventHandler> on_goal_event;
  // A list of M3Damage, where one entry's type can also combine several flags. A search by
  // equality would miss such a combined entry; testing with & finds it.
  std::vector<M3Damage> handled_damage;
  bool create_collateral_damage = false;
  std::vector<M3ConfPos> pos_collateral_damage;
  bool can_be_shuffled = false;
  M3DamageResponse def_damage_response = M3DamageResponse::HIT;
  std::vector<M3DamageResponse> damage_responses;
  bool auto_removed = false;
  std::string tileset;
  // Set by hand because the zero of M3Tilemap is background.
  M3Tilemap tilemap = M3Tilemap::clear;
  std::string tilemap_destroy_vfx;
  // Bare chip ids; compare them with M3Chips values after a cast.
  std::vector<std::uint32_t> generators_chip;
  M3GoalTags goal_tag = M3GoalTags::none;
  float duration_anim_damage = 1;
  std::int32_t match_hint_weight = 1;
  bool can_be_activated = false;
  bool can_be_replaced = true;
  bool can_fly_to_goals = false;
  std::string spawn_vfx;
  bool push_mat = false;
  bool is_compound = false;
  bool apply_common_dmg_script = true;
  bool is_experimental = false;
  std::vector<M3ConfPrecalcGoals> precalc_goals_specs;
  bool block_destroy_direct = false;
  bool welcomes_invaders = false;
  bool with_damage_cooldown = true;
  bool short_interstage_dmg_cooldown = false;
  bool long_explode_dmg_cooldown = false;
  // Reuses M3Chips in place of an enum of colours, with clear as the value for a chip that was
  // given none.
  M3Chips color = M3Chips::clear;
  std::vector<M3ChipSpawnSpec> spawn_chip_specs;
  bool spred_invaders = true;
};

// A curtain is a chip with two more limits. It inherits width, height and max_life, so max_width
// and max_height come in addition to the chip's own size and don't replace it.
struct M3ConfCurtain : M3ConfChip {
  std::int32_t max_width = 1;
  std::int32_t max_height = 1;
};

struct M3ConfLevelCurtain {
  M3Curtains curtain = M3Curtains::clear;
  // Unsigned, while max_life in the curtain's record is signed. In a mixed comparison a max_life
  // of -1 would turn into 4294967295, so cast before comparing.
  std::uint32_t health = 0;
  M3ConfPos pos;
};

struct M3ConfCover : ConfBase {
  std::string prefab;
  std::int32_t max_life = 1;
  float duration_anim_damage = 1;
  std::int32_t hide_hint_at_life = 0;
  std::vector<M3ConfSounds> damage_sounds;
  M3GoalTags goal_tag = M3GoalTags::none;
  std::vector<M3Damage> handled_damage;
  bool block_destroy_direct = false;
  bool is_experimental = false;
};

// Has two tile sets with a tilemap for each, one for the body and one for the outline. Both
// tilemaps start as clear, since the zero would put them on background.
struct M3ConfBlocker : ConfBase {
  std::string prefab;
  std::string tileset;
  std::string tileset_outline;
  M3Tilemap tilemap = M3Tilemap::clear;
  M3Tilemap tilemap_outline = M3Tilemap::clear;
  std::string tilemap_destroy_vfx;
  std::int32_t max_life = 1;
  float duration_anim_damage = 1;
  std::vector<M3ConfSounds> damage_sounds;
  ConfVEXA after_turn_script;
  ConfVEXA new_turn_script;
  ConfVEXA first_tick_script;
  M3GoalTags goal_tag = M3GoalTags::none;
  std::vector<M3ConfDirectionalVFX> spawn_vfxs;
  std::vector<M3Damage> handled_damage;
  bool is_experimental = false;
};

struct M3ConfBlocked : ConfBase {
  M3GoalTags goal_tag = M3GoalTags::none;
  std::string prefab;
  std::int32_t width = 1;
  std::int32_t height = 1;
  bool can_fly_to_goals = false;
  std::string fly_to_goal_sound;
  // A factor, so the default of 1 keeps the icon's size.
  float scale_icon_goal = 1;
  bool is_experimental = false;
};

// The sparest of the element records: it has no life, damage or script fields.
struct M3ConfMat : ConfBase {
  std::string goal_icon;
  std::string tileset;
  bool is_experimental = false;
};

struct M3ConfRider : ConfBase {
  M3GoalTags goal_tag = M3GoalTags::none;
  std::string prefab;
  bool can_fly_to_goals = false;
  std::string fly_to_goal_sound;
  bool is_experimental = false;
};

struct M3ConfWall : ConfBase {
  bool sprite_is_vertical = false;
  // One M3Damage and not a list as in M3ConfChip, M3ConfCover and M3ConfBlocker. A wall that
  // answers to several kinds of damage has to combine their flags in the one type.
  M3Damage handled_damage;
  std::string prefab;
  bool is_locked_way = true;
  bool is_experimental = false;
};

// The two pairs of limits give the sizes a barrier may have. With the defaults the range is 1 to 1
// both ways, while a placed M3ConfLevelBarrier starts at 0 by 0, so a level has to state its size.
struct M3ConfBarrier : ConfBase {
  std::string prefab;
  std::int32_t min_width = 1;
  std::int32_t max_width = 1;
  std::int32_t min_height = 1;
  std::int32_t max_height = 1;
  std::string fly_to_goal_sound;
  std::string on_destroy_sound;
  bool is_experimental = false;
};

struct M3ConfPortal : ConfBase {
  std::string prefab;
  std::uint32_t accepted_chip = 0;
  float ui_offset = 0;
  ConfVEXA sink_script;
  bool is_experimental = false;
};

struct M3ConfBelt : ConfBase {
  std::string prefab;
  ConfVEXA before_new_turn_script;
  bool is_experimental = false;
};

// A pattern of cells with the chip that belongs to it. M3ConfRules keeps three separate lists of
// this type, so a change here reaches shuffle_match_masks, bomb_replaces and replaces alike.
struct M3ConfReplace {
  std::uint32_t chip = 0;
  std::vector<M3ConfPos> cells;
  std::string hint_vfx;
  std::int32_t hint_rotation = 0;
  M3ConfPos hint_offset;
};

struct M3ConfCombo {
  std::uint32_t chip1 = 0;
  std::uint32_t chip2 = 0;
  ConfVEXA script;
};

// Type and id go together: the same id can stand in the list once for each goal type, with
// different priorities.
struct M3ConfGoalPriority {
  M3GoalType type = M3GoalType::REMOVE;
  std::uint32_t id = 0;
  std::int32_t priority = 1;
};

struct M3ConfSpawnIcon {
  M3SpawnIcon type = M3SpawnIcon::clear;
  std::string prefab;
  std::string icon;
};

struct M3ConfTilemapMaterials {
  // Starts as background, unlike the tilemap fields of chips and blockers, so an entry without a
  // type gives its material to the background.
  M3Tilemap type = M3Tilemap::background;
  std::string material;
};

// The same shape as ConfLocalizableString under shorter names, so it suits LocalisedText in the
// same way.
struct M3ConfComboFinalAccordText {
  std::string _t;
  std::vector<std::string> __t;
};

struct M3ConfComboFinalAccord {
  std::uint32_t required_combo_value = 0;
  std::vector<std::string> sound_prefab;
  std::vector<M3ConfComboFinalAccordText> text;
};

struct M3ConfVFXSimplificationRule {
  std::vector<std::string> vfx_prefabs;
  std::vector<std::string> replace_with;
  std::int32_t when_active_at_least = 0;
  std::uint32_t of_booster = 0;
  // -1 lies below any real total, which keeps it apart from 0, a threshold that any total reaches.
  // Code that compares against it has to look for -1 first.
  std::int32_t or_active_boosters_total_at_least = -1;
};

struct M3SimplificationByMissedDays {
  std::uint32_t d1 = 0;
  std::uint32_t d2 = 0;
  std::vector<float> factors;
};

struct M3SimplificationByLossesRule {
  std::uint32_t attempt = 0;
  // Defaults to 0, not to the 1 that M3ReplayInfoData uses for its factor, so a rule without a
  // factor isn't neutral in a product.
  float factor = 0;
};

struct M3SimplificationByLossesLevel {
  std::uint32_t lvl = 0;
  std::vector<M3SimplificationByLossesRule> rules;
};

// The outer level of three: a difficulty holds levels, a level holds rules, and a rule gives the
// factor for an attempt.
struct M3SimplificationByLosses {
  M3LevelOfDifficulty difficulty = M3LevelOfDifficulty::Normal;
  std::vector<M3SimplificationByLossesLevel> levels;
};

// The settings that hold for the whole game and not for one level: patterns and combos,
// priorities, the scripts for the game's events, boosters, lives and the help given to players.
// Lists left empty and scripts left at 0 are valid states of the record, so readers must allow for
// both.
struct M3ConfRules : ConfBase {
  std::vector<M3ConfReplace> shuffle_match_masks;
  std::vector<M3ConfReplace> bomb_replaces;
  std::vector<M3ConfReplace> replaces;
  std::vector<M3ConfCombo> combos;
  std::vector<M3ConfGoalPriority> goals_priority;
  std::vector<M3ConfSpawnIcon> spawn_icons;
  std::vector<M3ConfTilemapMaterials> tilemap_materials;
  std::vector<std::uint32_t> start_boosters;
  std::vector<std::uint32_t> instant_boosters;
  std::vector<std::uint32_t> extra_moves;
  std::vector<std::string> preload_assets;
  std::uint32_t lives_max = 0;
  std::uint32_t lives_regen_period_sec = 0;
  ConfVEXA swap_script;
  ConfVEXA match_chips_script;
  ConfVEXA damage_chip_script;
  ConfVEXA damage_blocker_script;
  ConfVEXA damage_cover_script;
  ConfVEXA damage_curtain_script;
  ConfVEXA damage_wall_script;
  ConfVEXA destroy_wall_script;
  ConfVEXA replace_chips_script;
  ConfVEXA clone_chip_script;
  ConfVEXA spawn_chip_script;
  ConfVEXA spawn_mat_script;
  ConfVEXA spawn_blocker_script;
  ConfVEXA shuffle_chips_script;
  ConfVEXA select_chip_script;
  ConfVEXA forbidden_move_script;
  ConfVEXA landed_chip_script;
  ConfVEXA highlight_cell_script;
  ConfVEXA touch_chip_script;
  ConfVEXA blocked_chip_destroy_script;
  ConfVEXA start_game_script;
  ConfVEXA complete_field_change_script;
  ConfVEXA show_next_field_script;
  ConfVEXA new_field_script;
  ConfVEXA before_win_script;
  ConfVEXA change_goal_script;
  ConfVEXA change_barrier_goal_script;
  ConfVEXA move_chip_on_belt_script;
  ConfVEXA falling_through_cover_script;
  ConfVEXA bomb_wave_script;
  ConfVEXA apply_boosters_script;
  std::vector<M3ConfComboFinalAccord> combo_final_accords;
  std::string goal_icon_bomb;
  std::vector<std::string> background_images;
  M3AssistantType assistant_type = M3AssistantType::None;
  std::vector<M3SimplificationByLosses> simplification_by_losses;
  std::vector<M3SimplificationByMissedDays> simplification_by_missed_days;
  std::uint32_t ab_test_assistant = 0;
  std::int32_t max_levels_in_row = 0;
  std::int32_t min_level_for_btn_play_next = 0;
  std::vector<M3ConfVFXSimplificationRule> vfx_replacements;
  // -1 can't be an index into a list. Test for it before using the number to pick an image.
  std::int32_t hard_lvl_bg_image_index = -1;
};

// One input of the player with the tick it belongs to. tick_num has the same width as
// M3ReplayInfoData::max_tick_num, so the two compare without a cast.
struct M3InputEventData {
  std::int32_t type = 0;
  M3ConfPos pos;
  M3ConfPos pos2;
  std::uint64_t tick_num = 0;
  std::uint32_t arg = 0;
  std::uint32_t check_sum = 0;
  std::uint8_t error = 0;
};

// Holds the inputs of a game and not its outcome: the seed, the level, the boosters and bonuses,
// and the events by tick. The result has to be worked out again from these, so it depends on the
// rules in force at that time.
struct M3ReplayInfoData {
  std::int32_t rand_seed = 0;
  std::string level_conf_strid;
  std::uint64_t max_tick_num = 0;
  std::vector<M3InputEventData> events;
  std::uint32_t level_crc = 0;
  std::vector<std::uint32_t> start_boosters;
  std::uint32_t level_number = 0;
  std::vector<ItemAmount> bonuses;
  std::uint32_t attempt = 0;
  // 1 leaves a product unchanged, so a replay without this field gets no simplification from it.
  float factor_by_missed_days = 1;
};

// One cell as the level describes it, from the cover on top down to the mat and belt. The health
// defaults differ: chip and blocker start at 1, cover and layer0 at 0, so a cover or layer0 set
// without its health has none.
struct M3ConfLevelCell {
  M3ConfPos pos;
  M3Dir gravity = M3Dir::DOWN;
  std::uint32_t spawner = 0;
  M3Covers chip_cover = M3Covers::clear;
  std::uint32_t chip_cover_health = 0;
  M3Chips chip = M3Chips::clear;
  std::uint32_t chip_health = 1;
  M3ChipsLayered chip_layer0 = M3ChipsLayered::clear;
  // Unlike layer0, this layer has no health field beside it.
  M3ChipsLayered chip_layer1 = M3ChipsLayered::clear;
  M3Mats chip_mat = M3Mats::clear;
  std::uint32_t chip_layer0_health = 0;
  M3ChipsBlocker chip_blocker = M3ChipsBlocker::clear;
  std::uint32_t chip_blocker_health = 1;
  M3ChipsBlocked chip_blocked = M3ChipsBlocked::clear;
  M3Belts chip_belt = M3Belts::clear;
  // The default (0, 0) looks like any other position, so it can't show that there is no belt;
  // chip_belt being clear does.
  M3ConfPos chip_belt_next;
  bool protected_from_starting_boosters = false;
  M3ChipsRider chip_marker = M3ChipsRider::clear;
};

struct M3ConfPortalLink {
  M3ConfPos pos;
  M3Dir side = M3Dir::DOWN;
};

struct M3ConfLevelPortal {
  M3ConfPos pos;
  M3Dir side = M3Dir::DOWN;
  M3Portals type = M3Portals::clear;
  // A list, so one portal can name several other ends, or none while it is empty.
  std::vector<M3ConfPortalLink> link;
};

// Placed on one side of a cell. The edge between two neighbours can thus be named from either
// cell, and a search for a wall has to consider both.
struct M3ConfLevelWall {
  M3ConfPos pos;
  M3Dir side = M3Dir::DOWN;
  M3Walls type = M3Walls::clear;
};

struct M3ConfLevelBarrier {
  M3ConfPos pos;
  M3Barriers type = M3Barriers::clear;
  std::int32_t width = 0;
  std::int32_t height = 0;
  std::uint32_t goal_id = 0;
  std::int32_t goal_amount = 0;
  M3GoalType goal_type = M3GoalType::REMOVE;
  std::int32_t goal_priority = 0;
};

struct M3ConfLevelSpawnObj {
  std::uint32_t chip = 0;
  std::uint32_t chip_health = 1;
  std::uint32_t layer0 = 0;
  // 1 here but 0 for layer0 in M3ConfLevelCell, so a spawned layer has a health even if the data
  // gives none.
  std::uint32_t layer0_health = 1;
};

struct M3ConfLevelSpawnChance {
  // Starts at 1, while M3ConfLevelCell::spawner starts at 0: a cell that names no spawner doesn't
  // match a chance that names none.
  std::uint32_t spawner_id = 1;
  M3ConfLevelSpawnObj obj;
  std::int32_t chance = 0;
  bool skip_for_init = false;
  std::uint32_t max_on_screen = 0;
  std::uint32_t max_to_spawn = 0;
  std::uint32_t force_period = 0;
  std::uint32_t min_period = 0;
  std::uint32_t max_period = 0;
  M3SpawnIcon icon = M3SpawnIcon::clear;
  std::vector<M3ConfLevelSpawnObj> initial_sequence_chips;
  bool initial_chips_for_instance = false;
  // A flag, although its name resembles max_on_screen, which is a count.
  bool min_on_screen = false;
};

struct M3ConfLevelGoal {
  std::uint32_t id = 0;
  std::int32_t amount = 0;
  M3GoalType type = M3GoalType::REMOVE;
};

struct M3ConfLevelFieldZone {
  std::vector<M3ConfLevelGoal> goals;
  M3ConfPos pos;
  std::int32_t width = 0;
  std::int32_t height = 0;
};

struct M3ConfLevelSpecifics {
  M3LevelSpecificsType type = M3LevelSpecificsType::None;
  std::vector<std::int32_t> sparams;
};

struct M3ConfLevelField {
  std::int32_t width = 0;
  std::int32_t height = 0;
  std::vector<M3ConfLevelFieldZone> zones;
  M3Dir next_transition = M3Dir::DOWN;
  // The cells carry their own pos, so find a cell by that and not by its index in the list.
  std::vector<M3ConfLevelCell> cells;
  std::vector<M3ConfLevelWall> walls;
  std::vector<M3ConfLevelPortal> portals;
  std::vector<M3ConfLevelBarrier> barriers;
  std::vector<M3ConfLevelGoal> goals;
  std::vector<M3ConfLevelCurtain> curtains;
};

struct M3ConfTutorialPreset {
  std::uint32_t proto_id = 0;
  std::int32_t rseed = 0;
};

struct M3ConfLevel : ConfBase {
  // -1 can't be a count of turns, which keeps it apart from a limit of 0.
  std::int32_t turns_limit = -1;
  std::vector<M3ConfLevelSpawnChance> spawn_chances;
  std::string tileset_back;
  std::vector<std::int32_t> rseeds;
  std::vector<M3ConfLevelSpecifics> specifics;
  std::vector<M3ConfLevelField> fields;
  std::vector<M3ConfTutorialPreset> tutorial;
  M3LevelOfDifficulty difficulty = M3LevelOfDifficulty::Normal;
  std::string comment;
  std::uint32_t revision = 0;
  std::int32_t bg_image_index = 0;
  std::uint32_t simplification_lvl = 1;
};

// An enum class has no bit operators of its own, so combining kinds needs this one. It is
// constexpr and can be used in constants and case labels; |= and ~ are not defined here.
constexpr M3DamageType operator|(M3DamageType a, M3DamageType b) {
  return static_cast<M3DamageType>(static_cast<std::int32_t>(a) | static_cast<std::int32_t>(b));
}
// Gives an M3DamageType, which doesn't convert to bool: compare the result with NONE. For 5, made
// of MATCH and BOMB_DIRECT, & BOMB_DIRECT gives 4, while & COLLATERAL_MATCH gives NONE.
constexpr M3DamageType operator&(M3DamageType a, M3DamageType b) {
  return static_cast<M3DamageType>(static_cast<std::int32_t>(a) & static_cast<std::int32_t>(b));
}

}  // namespace game
