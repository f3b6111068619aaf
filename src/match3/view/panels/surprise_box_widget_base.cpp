/*
 * Turns events on chips into progress of a reward box. An event that the matching Try method
 * accepts queues a sequence in script: a spark flies to the widget, the bar moves, the gain is
 * shown, and a full bar is used once the board is idle. Update sets the progress from which gains
 * are measured, so it belongs before the events. While the tutorial is still needed, an accepted
 * event also starts it. Steps run well after they are queued, and so ask for progress and board
 * again.
 */
#include "match3/view/panels/surprise_box_widget_base.h"

#include <algorithm>
#include <cmath>

#include "common/l.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "match3/sim/board/blackboard.h"
#include "records/progression/tutorials.h"
#include "script/binding/native_types.h"
#include "script/modules/environment.h"
#include "script/nodes/flow_nodes.h"
#include "script/runtime/interpreter.h"
#include "tutorials/tutorial.h"
#include "ui/motion/vfx.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/smooth_progress_bar.h"

namespace game {
namespace {

constexpr const char* WIDGET_BASE = "progressbar_circle_anim/progressbar_base";
constexpr float SPARK_FLIGHT_TIME = 0.6f, BAR_STEP_TIME = 0.25f;

NodePtr WidgetStep(std::function<void()> action) {
  return MakeNode<SysScript::DelegateExecOnce>(std::move(action));
}

// Sets the trigger, and waits while the animator is in the state of that name.
NodePtr PlayWidgetState(Ref<Animator> animator, NameHash state) {
  // The one tick gives the animator time to take up the trigger; without it the wait could find
  // the old state and end at once.
  return Script::Seq(WidgetStep([=] { animator->SetTrigger(state); }), MakeNode<SysScript::WaitForTicks>(1),
                     MakeNode<SysScript::DelegateWaitWhile>([=] { return animator->IsIn(state); }));
}

// An effect moves in a straight line, at its own depth, and is removed.
class SparkFlight final : public BehaviorTreeTerminalNode {
 public:
  // The effect is made only in init, when the sequence reaches this node, so that no spark hangs
  // in the air during the steps before it.
  SparkFlight(std::function<SceneObject&()> launch, Ref<SceneObject> target)
      : launch_(std::move(launch)), target_(target) {}

  void init() override {
    spark = launch_().Get<VFX>();
    from = spark->Placement().LocalPosition();
    // The spark moves by its local position, so the target's world position is brought into the
    // space of the spark's parent.
    to = spark->Owner().Parent()->transform.PointToLocal(target_->transform.Position());
    to.z = from.z;
  }
  BHS execute() override {
    // If the effect is gone, the flight counts as done, and the sequence goes on to the bar.
    if (!spark) return BHS::SUCCESS;
    time += Scenes::Get().clock.delta;
    spark->Placement().SetLocalPosition(from + (to - from) * Clamp01(time / SPARK_FLIGHT_TIME));
    return time < SPARK_FLIGHT_TIME ? BHS::RUNNING : BHS::SUCCESS;
  }
  void deinit() override { VFX::Remove(std::exchange(spark, nullptr)); }

 private:
  const std::function<SceneObject&()> launch_;
  const Ref<SceneObject> target_;
  Ref<VFX> spark;
  Vec3 from, to;
  float time = 0;
};

}  // namespace

SurpriseBoxWidgetBase::SurpriseBoxWidgetBase(Place root, UIM3& ui_m3, Tutorial* tutorial)
    : tutorial(tutorial), root(root), ui_m3(ui_m3), animator(&root.As<Animator>()) {
  const Place base = root[WIDGET_BASE];
  progress_bar = &CircularSmoothProgressBar::Setup(base["handle"]);
  text_pos = base["text_pos"];
  box_icon = base["image"];
}

void SurpriseBoxWidgetBase::Update() {
  running_sequences = 0;
  tutorial_proto = GetTutorial();
  tutorial_is_running = false;
  need_show_tutorial =
      tutorial_proto && tutorial && tutorial->GetTutorialState(tutorial_proto->id) != EnumTutorialState::Complete;
  const bool is_available = IsAvailable();
  if (is_available) {
    // Progress made before this point is no gain: the bar is set to it without animation, and the
    // first message counts from it.
    old_progress = GetProgress();
    progress_bar->SetProgress(old_progress, false);
  }
  root.Show(is_available);
}

void SurpriseBoxWidgetBase::Show() {
  animator->SetTrigger("open");
}

void SurpriseBoxWidgetBase::Hide() {
  animator->SetTrigger("close");
}

void SurpriseBoxWidgetBase::ConsiderNewChip(M3Chip& chip, M3SourceSpawn source) {
  if (IsCounting() && TryConsiderNewChip(chip, source)) MakeNewProgressSequence(chip);
}

void SurpriseBoxWidgetBase::OnDamageChip(M3Chip& chip, M3DamageType damage_type, std::uint32_t source_type) {
  if (IsCounting() && TryDamageChip(chip, damage_type, source_type)) MakeNewProgressSequence(chip);
}

void SurpriseBoxWidgetBase::OnComboChips(M3Chip& chip1, M3Chip& chip2) {
  if (IsCounting() && TryComboChips(chip1, chip2)) MakeNewProgressSequence(chip1);
}

void SurpriseBoxWidgetBase::MakeNewProgressSequence(const M3Chip& chip) {
  const bool must_teach = need_show_tutorial && !tutorial_is_running;
  if (must_teach && tutorial->IsBusy()) {
    script.Add(MakeUseWhenFull());  // a full bar gets no further event that could use it
    return;
  }
  // Each sequence keeps the progress of its own event, so the bar climbs spark by spark: of two
  // events at 0.2 and 0.3, the first shows 0.2. If the bar has been used meanwhile and stands at
  // 0, the smaller value, 0, is shown.
  const float progress = GetProgress();
  auto sequence = Script::Seq();
  if (must_teach) {
    sequence->addChild(MakeShowingAnimation());
    StartTutorial(MakeTutorialArguments(chip));
  }
  sequence->addChild(MakeFlightAnimation(chip.pos()));
  sequence->addChild(PlayWidgetState(&AsComponent<Animator>(*box_icon), AnimStateBoxIconSpawn));
  const auto show = [this, progress] {  // it may have been used while the spark flew
    progress_bar->SetProgress(std::min(progress, GetProgress()), true, BAR_STEP_TIME);
  };
  sequence->addChild(WidgetStep(show));
  sequence->addChild(MakeNode<SysScript::WaitForSec>(BAR_STEP_TIME));
  sequence->addChild(WidgetStep([this] { ShowProgressMessage(); }));
  sequence->addChild(MakeUseWhenFull());
  script.Add(std::move(sequence));
  // ShowProgressMessage takes this count down again, and the sequence that brings it to 0 speaks
  // for the whole burst.
  ++running_sequences;
}

std::function<void()> SurpriseBoxWidgetBase::MakeTutorialArguments(const M3Chip& chip) const {
  // Position and type are copied, since the chip may be gone when the tutorial asks for them. With
  // a Height of 8, rows 0 to 3 count as above.
  return [pos = chip.pos(), type = chip.type(), is_above = chip.pos().y < ui_m3.m3->field->cells.Height / 2] {
    Interpreter& interpreter = ScriptEnvironment::Interpreter();
    DynVal* cell = DynVal::New();
    ScriptType<M3Pos>::Write(*cell, pos);
    interpreter.PushValue(cell);
    interpreter.PushValue(DynVal::NewNum(type));
    interpreter.PushValue(DynVal::NewBool(is_above));
  };
}

// Several sequences may wait for the board with one full bar: the first of them uses it.
NodePtr SurpriseBoxWidgetBase::MakeUseWhenFull() {
  // The bar is asked again after the wait, as another sequence may have used it. When Use returns
  // false, the step is queued anew until turns_num differs from the value captured here.
  const auto use = [this] {
    if (!ProgressIsReached() || Use()) return;
    const auto is_later = [this, turn = ui_m3.m3->turns_num()] { return ui_m3.m3 && ui_m3.m3->turns_num() != turn; };
    script.Add(Script::Seq(MakeNode<SysScript::DelegateWaitUntil>(is_later), MakeUseWhenFull()));
  };
  return MakeNode<SysScript::If>([this] { return ProgressIsReached(); },
                                 Script::Seq(MakeWaitForIdleBoard(), WidgetStep(use)));
}

// MakeWaitForIdleBoard waits on while the field is about to be left: what is put there would stay behind.
NodePtr SurpriseBoxWidgetBase::MakeWaitForIdleBoard() const {
  return MakeNode<SysScript::DelegateWaitUntil>(
      [this] { return ui_m3.m3 && ui_m3.m3->IsIdle() && !ui_m3.m3->wait_field_switch; });
}

NodePtr SurpriseBoxWidgetBase::MakeShowingAnimation() {
  return PlayWidgetState(animator, NameHash("open"));
}

NodePtr SurpriseBoxWidgetBase::MakeFlightAnimation(M3Pos from) {
  const auto launch = [this, from]() -> SceneObject& {
    SceneObject& spark = ShowVFX("effects/m3/lvl_complete_gold_projectile_vfx", from);
    if (auto* its_animator = spark.Get<Animator>()) its_animator->SetInteger("life", 1);
    return spark;
  };
  return MakeNode<SparkFlight>(launch, root);
}

SceneObject& SurpriseBoxWidgetBase::ShowVFX(const std::string& path, M3Pos pos) {
  VFX& vfx = VFX::Create(path);
  vfx.manual = true;
  vfx.Owner().SetActive(true);
  // The parent is set first, because the scale and position below are local to items_holder.
  vfx.Owner().SetParent(ui_m3.items_holder.Get(), Keep::Local);
  const SortingLayer hud{"HUD"};
  SetRendererSortingOrderRecursive(vfx.Owner(), 0, &hud);
  vfx.Placement().SetLocalScale(Vec3::One());
  vfx.Placement().SetLocalPosition(ui_m3.M3ToUIPos(pos));
  return vfx.Owner();
}

// ShowProgressMessage shows one message for all sparks that came in a burst, once they make a percent.
void SurpriseBoxWidgetBase::ShowProgressMessage() {
  // The test for 0 keeps the count from going negative if Update has reset it under running
  // sequences. When no message may be shown, old_progress stays, and the gain goes into a later
  // one.
  if (running_sequences == 0 || --running_sequences != 0 || !CanShowInfoFText()) return;
  const float progress = GetProgress();
  if (progress < old_progress) old_progress = 0;  // its time was over, and it has begun anew
  // From 0.40 to 0.43 gives 3. A gain of 0.004 rounds to 0 and leaves old_progress alone, so two
  // of them add up to 0.008 and show as 1.
  const auto gain = int(std::nearbyint((progress - old_progress) * 100));
  if (gain == 0) return;
  old_progress = progress;
  constexpr std::int32_t MILLISECONDS = 800;
  constexpr float WIDTH = 100;
  UIExtensions::ShowInfoFText(*text_pos, Format(L::T("+{0}%"), {gain}), false, MILLISECONDS, WIDTH);
}

void SurpriseBoxWidgetBase::StartTutorial(std::function<void()> push_arguments) {
  // The flag keeps sparks that follow from starting a second tutorial. Input is held from now on,
  // not just from the idle board, so that no further move comes before the lesson.
  tutorial_is_running = true;
  HoldInput(true);
  // The tutorial may end after this widget is gone; the weak pointer tells so before any member is
  // touched.
  const auto on_complete = [this, alive = std::weak_ptr(alive_)] {
    if (!alive.expired()) need_show_tutorial = tutorial_is_running = false;
  };
  const auto teach = [this, on_complete, push_arguments] {
    // Input is given back before the branch, so that it is also free when the level has ended and
    // no tutorial runs.
    HoldInput(false);
    if (ui_m3.game_phase && !ui_m3.m3->IsGameOver(true))
      tutorial->RunTutorial(*tutorial_proto, {.on_complete = on_complete, .push_arguments = push_arguments});
    else
      tutorial_is_running = false;  // that move has ended the level: another time
  };
  script.Add(Script::Seq(MakeWaitForIdleBoard(), WidgetStep(teach)));
}

void SurpriseBoxWidgetBase::HoldInput(bool hold) {
  ui_m3.m3->BlockInput(hold);
  if (auto* blackboard = dynamic_cast<M3Blackboard*>(ui_m3.m3->blackboard.get()))
    blackboard->cat_ignore_block_input = hold;
}

}  // namespace game
