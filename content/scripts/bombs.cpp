#include "content/scripts/modules.h"

namespace game::content {

using namespace vexa;

namespace {

const Var chan("chan"), damage("damage"), is_combo("is_combo");

Stmt Line(M3Dir dir) {
  return Call("M3DamageLineWave", m3, pos, damage, chan, dir, Call("NextId"), 0, chip);
}
Stmt Area(std::initializer_list<const char*> rows) {
  const Expr waves = List(std::vector<Expr>(rows.begin(), rows.end()));
  return Call("M3DamageWave", m3, pos, waves, M3DamageType::BOMB_DIRECT, chan);
}

void AddExplosions(Module& bombs) {
  // The window shows what the board's ticks write into the channel, until its end.
  bombs.Function("show", {ui, chan},
                 {If(ui != Nil, {Call("M3UIAddTask", ui, Lambda({}, {Call("M3UISyncDamageChan", ui, chan)}))})});
  const Stmt end = CallOn(chan, "M3DamageChannel.AddEvent", M3EventType::DestroyChannel, 0, pos, pos);
  const auto shown = [&](const char* name, const char* sound, std::vector<Param> params, const Stmt& wave,
                         const char* blast = nullptr) {
    Body body{Call("m3/effects:play", ui, sound), Set(chan, New("M3DamageChannel")), Call("show", ui, chan), wave, end};
    if (blast) body.insert(body.begin(), If(ui != Nil, {Call("m3/effects:show", ui, blast, pos)}));
    bombs.Function(name, std::move(params), std::move(body));
  };
  constexpr const char *LINE = "sound/bombs/line", *BOMB = "sound/bombs/bomb";
  shown("row", LINE, {m3, ui, pos, damage, chip}, ParalAll({Line(M3Dir::LEFT), Line(M3Dir::RIGHT)}));
  shown("column", LINE, {m3, ui, pos, damage, chip}, ParalAll({Line(M3Dir::UP), Line(M3Dir::DOWN)}));
  shown("area", BOMB, {m3, ui, pos}, Area({"22222", "21112", "21x12", "21112", "22222"}), "effects/m3/blast/burst");
  shown("big_area", BOMB, {m3, ui, pos},
        Area({"444444444", "433333334", "432222234", "432111234", "4321x1234", "432111234", "432222234", "433333334",
              "444444444"}),
        "effects/m3/blast/big");
  shown("start", "sound/bombs/rocket", {m3, ui, pos}, Area({" 1 ", "1x1", " 1 "}));
}

// A rocket singes its neighbours when it starts and takes a while to arrive. Without a target it just goes out.
void AddRockets(Module& bombs) {
  bombs.Function("fly", {m3, ui, pos, mark, is_combo},
                 {Call("start", m3, ui, pos), Call("M3FindAndMarkTargetRocket", m3, mark, pos, is_combo),
                  Call("m3/effects:rocket", ui, pos, Member(Call("M3FindMarkedCell", m3, mark), "M3Cell.pos")),
                  Call("M3WaitFixed", m3, 0, 600)});
  bombs.Function("launch", {m3, ui, pos},
                 {BoardTask({Set(mark, Call("NextId")), Call("fly", m3, ui, pos, mark, false),
                             Call("M3DamageMarkedCell", m3, mark, M3DamageType::BOMB_DIRECT)})});
}

}  // namespace

// The functions with a position do the work and end when it is done; combos and boosters use them as well.
Module BombScripts() {
  Module bombs("m3/bombs");
  AddExplosions(bombs);
  AddRockets(bombs);

  const Expr bomb_pos = Member(act, "M3Action.pos"), bomb = Member(act, "M3Action.chip");
  bombs.Function("hbomb", {m3, ui, act}, {BoardTask({Call("row", m3, ui, bomb_pos, M3DamageType::BOMB_DIRECT, bomb)})});
  bombs.Function("vbomb", {m3, ui, act},
                 {BoardTask({Call("column", m3, ui, bomb_pos, M3DamageType::BOMB_DIRECT, bomb)})});
  bombs.Function("bbomb", {m3, ui, act}, {BoardTask({Call("area", m3, ui, bomb_pos)})});
  bombs.Function("rocket", {m3, ui, act}, {Call("launch", m3, ui, bomb_pos)});
  // The rainbow takes all chips of a colour, one after the other.
  bombs.Function("rainbow", {m3, ui, act},
                 {Call("m3/effects:play", ui, "sound/bombs/rainbow_boom"),
                  BoardTask({Set(types, Call("M3RainbowGetChipTypeByAction", m3, act)),
                             Set(chips, Call("M3RainbowSelectChips", m3, types)),
                             Call("M3EventRainbowActivation", m3, bomb_pos, Count(chips),
                                  EnumRainbowActivationType::SimpleRainbowDestruction),
                             ForEach(chip, chips,
                                     {Call("M3WaitFixed", m3, 0, 50),
                                      If(!Member(chip, "M3Chip.is_dead"),
                                         {Call("M3RainbowDamageChip", m3, chip, Member(chip, "M3ICellObject.pos"),
                                               bomb_pos, M3DamageType::BOMB_DIRECT)})})})});
  return bombs;
}

}  // namespace game::content
