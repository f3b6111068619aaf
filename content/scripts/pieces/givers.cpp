// Pieces that give something when they are hit: chips that they throw onto the board, or what a goal asks for.
#include "content/scripts/pieces/pieces.h"

namespace game::content::pieces {
namespace {

const Var spec("spec"), is_near("is_near"), tries("tries"), has_any("has_any"), spawner("spawner"), amount("amount");

// These limits say how long, in ticks, a thrower looks for room beside itself, and how long for any.
constexpr int NEAR_TRIES = 15, ALL_TRIES = 60;
// The kind that a generator gives once it has made all that its level allows.
constexpr double NOTHING = 0xFFFFFFFF;

Expr One(M3Chips thrown) {
  return Call("M3CreateM3SpawnSpec", Id(thrown), 1, 0, 0);
}

// The plain chip that a thrown one will replace; none if the board has none for long.
Body FindLanding() {
  return {For(tries, 0, ALL_TRIES,
              {If(is_near && tries < NEAR_TRIES,
                  {Set(target, Call("M3FindChipForReplaceAround", m3, TypeOf(chip), PosOf(chip), List({})))},
                  {Set(target, Call("M3FindChipForReplace", m3, kind, true))}),
               If(target != Nil, {Return(target)}), Call("M3WaitFixed", m3, 0, 50)}),
          Return(Nil)};
}

// The chip where it lands is held meanwhile. What finds no room counts as collected, so that the level can be won.
Body Throw() {
  const Expr simple = M3GoalAnimType::SIMPLE;
  const Var millis("millis");
  return {Set(kind, Member(spec, "M3SpawnSpec.type")), If(kind == NOTHING, {Return()}),
          BoardTask({Set(target, Call("find_landing", m3, chip, kind, is_near)),
                     If(target == Nil,
                        {Call("M3FireGoalEvent", m3, M3GoalType::REMOVE, kind, PosOf(chip), simple),
                         Call("M3FireGoalConverterChipFail", m3, kind, Call("M3GoalTagFindByType", m3, kind),
                              PosOf(chip), M3GoalAnimType::QUIET)},
                        {Set(millis, 500), If(kind == Id(M3Chips::feather), {Set(millis, 950)}),
                         Call("M3BlockChip", target, true),
                         Call("m3/looks:throw", ui, kind, chip, PosOf(target), millis / 1000),
                         Call("M3WaitFixed", m3, 0, millis), Call("M3BlockChip", target, false),
                         Call("M3ReplaceAt", m3, PosOf(target), Call("M3NewChipEx", m3, spec))})})};
}

Module Throwers() {
  Module throwers("m3/throwers");
  throwers.Function("find_landing", {m3, chip, kind, is_near}, FindLanding());
  throwers.Function("throw", {m3, ui, chip, spec, is_near}, Throw());
  const auto throw_one = [](M3Chips thrown, bool near) { return Call("throw", m3, ui, piece, One(thrown), near); };

  // The piece releases what the level has put into it.
  throwers.Function(
      "release", {m3, ui, chip, is_near},
      {SetAll({has_any, spawner, amount}, Call("M3GiftGetSpawner", m3, chip)),
       If(has_any,
          {For(i, 0, amount, {Call("throw", m3, ui, chip, Call("M3GiftGenerateChipType", m3, spawner), is_near)})})});

  // Gifts and stacks of plates.
  throwers.Function("burst", ON_HIT, {If(LifeOf(piece) == 0, {Call("release", m3, ui, piece, false)})});
  // The crystalyzer never breaks: with its last life the crystal is ripe, and the next one begins to grow.
  throwers.Function("crystalyzer", ON_HIT,
                    {If(LifeOf(piece) == 1,
                        {Call("M3ChipRestoreLife", piece), Refresh(piece), Call("release", m3, ui, piece, true)})});
  throwers.Function("pillow", ON_HIT, {throw_one(M3Chips::feather, false)});
  throwers.Function("lyre", ON_HIT, {throw_one(M3Chips::lyre_note, true)});
  // Every second hit shakes the books off a shelf.
  throwers.Function("bookcase", ON_HIT,
                    {If(LifeOf(piece) % 2 == 0, {For(i, 0, 3, {throw_one(M3Chips::book, false)})})});
  throwers.Function(
      "stamp_press", ON_HIT,
      {Set(target, Call("M3FindChipWithoutRiders", m3)),
       If(target != Nil, {Call("M3RiderAdd", m3, target, RecordId("@m3/chips/stamp")),
                          Call("m3/looks:throw", ui, RecordId("@m3/chips/stamp"), piece, PosOf(target), 0.25)})});
  return throwers;
}

// GiveForEachLife gives the goal one thing for each life; a hammer takes them all.
template <class Kind>
Body GiveForEachLife(M3GoalType type, Kind what) {
  return {Set(amount, 1), If(is_smashed, {Set(amount, Member(piece, "M3Chip.fire_goal_count"))}),
          For(i, 0, amount, {Collect(type, what)}), Refresh(piece)};
}

Module Trays() {
  Module trays("m3/trays");
  trays.Function("count_coils", {m3, ui}, CountGoal("M3CountTotalCoilInTrays", M3GoalTags::coil));
  trays.Function("take_coil", ON_HIT, GiveForEachLife(M3GoalType::REMOVE_ALL, M3GoalTags::coil));
  trays.Function("take_candy", ON_HIT, GiveForEachLife(M3GoalType::REMOVE, M3Chips::candy));
  return trays;
}

// A jar has two lives for each cookie, and an odd life while its lid is off. The first hit opens it and each of the
// next takes a cookie; a turn without a hit closes it again.
Module CookieJars() {
  Module jars("m3/cookie_jars");
  const auto is_open = [](const Expr& jar) { return Call("M3CookiesJarGetStateCookieAmount", LifeOf(jar)) > 0; };
  jars.Function("count", {m3, ui}, CountGoal("M3CountTotalCookieInCookiesJars", M3GoalTags::cookie));
  jars.Function("hit", ON_HIT,
                {Call("M3CookiesJarsMarkAsDamaged", piece, true),
                 If(!is_open(piece),
                    {Call("M3CookiesJarRemoveCookie", piece), Collect(M3GoalType::REMOVE_ALL, M3GoalTags::cookie),
                     If(LifeOf(piece) > 0, {Call("M3ChipSetLife", piece, LifeOf(piece) - 1)})}),
                 Refresh(piece)});
  jars.Function("close", {m3, ui, kind},
                {ForEach(chip, Call("M3CookiesJarsGetAll", m3, kind),
                         {If(is_open(chip) && !Call("M3CookiesJarsIsMarkDamaged", chip),
                             {Call("M3ChipSetLife", chip, LifeOf(chip) + 1), Refresh(chip)}),
                          Call("M3CookiesJarsMarkAsDamaged", chip, false)})});
  jars.Function(
      "after_turn", {m3, ui},
      {Call("close", m3, ui, Id(M3Chips::cookies_jar_1x2)), Call("close", m3, ui, Id(M3Chips::cookies_jar_2x1))});
  return jars;
}

// RingBoxes hide as many rings as the goal asks for.
Module RingBoxes() {
  Module boxes("m3/ring_boxes");
  boxes.Function("hide_rings", {m3, ui}, {ForEach(chip, Call("M3BoxWithRingSetRandomRing", m3), {Refresh(chip)})});
  boxes.Function(
      "hit", ON_HIT,
      {If(LifeOf(piece) == 0 && Call("M3BoxWithRingHasRing", piece), {Collect(M3GoalType::REMOVE, M3Chips::ring)})});
  return boxes;
}

}  // namespace

std::vector<Module> Givers() {
  return {Throwers(), Trays(), CookieJars(), RingBoxes()};
}

}  // namespace game::content::pieces
