/*
 * Chooses a rule by the length of an absence and hands out its factors one by one as levels are
 * won. UpdateLastAbsenceTime sets the rule, the session end event moves the step or clears both
 * numbers, and GetFactorByMissedDays reads them. IsLocked only answers its caller; the factor does
 * not depend on it.
 */
#include "match3/session/m3_assistant.h"

#include "engine/base/error.h"
#include "match3/sim/setup/conf_repo.h"
#include "records/analytics/ab_tests.h"

namespace game {

M3Assistant::M3Assistant(const M3IConfRepo& configs, TimeGetter time_getter, const ABTesting* ab_testing)
    : ab_testing(ab_testing), time_getter(std::move(time_getter)) {
  const auto* conf = configs.FindConfig<M3ConfRules>("@m3/rules");
  if (!conf) throw Error("Invalid config: @m3/rules");
  rules = conf->simplification_by_missed_days;
  if (conf->ab_test_assistant == 0) return;
  if (const auto* test = configs.FindConfig<ConfABTest>(conf->ab_test_assistant))  // none: it is over
    ab_test_ = ABTesting::ABTest{test->strid, test};
}

bool M3Assistant::IsLocked() const {
  // Group 0 and negative indexes are locked. Without test data, or once the test is over, nobody
  // is.
  return ab_testing && ab_test_ && ab_testing->GetGroupIndex(*ab_test_) < 1;
}

const M3SimplificationByMissedDays* M3Assistant::ActiveRule() const {
  // A saved number may exceed the rules of the present configuration; then there is no rule and
  // the factor is 1.
  return data.sequence != 0 && data.sequence <= rules.size() ? &rules[data.sequence - 1] : nullptr;
}

float M3Assistant::GetFactorByMissedDays() const {
  const M3SimplificationByMissedDays* rule = ActiveRule();
  return rule && data.step < rule->factors.size() ? rule->factors[data.step] : 1;
}

// The last rule that matches wins, but none that comes before the one already running. Nobody was away when the clock
// was set back meanwhile.
void M3Assistant::UpdateLastAbsenceTime(std::uint32_t game_stop_time) {
  const std::uint32_t now = time_getter();
  if (game_stop_time == 0 || now < game_stop_time) return;
  const std::uint32_t absence = now - game_stop_time;
  for (std::uint32_t i = 1; i <= rules.size(); ++i) {
    const M3SimplificationByMissedDays& rule = rules[i - 1];
    const std::uint32_t longest = rule.d2 - 1;  // 0 wraps around: no upper bound
    // The running rule itself may match again, which starts it over from its first factor.
    if (absence < rule.d1 || absence > longest || i < data.sequence) continue;
    data.sequence = i;
    data.step = 0;
  }
}

void M3Assistant::OnLevelFinished(bool is_win) {
  if (!is_win || data.sequence == 0) return;
  const M3SimplificationByMissedDays* rule = ActiveRule();
  // With two factors the first win moves step 0 to 1 and the second ends the help. A rule that no
  // longer exists ends it too.
  if (rule && data.step + 1 < rule->factors.size())
    ++data.step;
  else
    ResetData();
}

void M3Assistant::OnM3MetaGameEvent(const GameModeM3::EventData& evt) {
  if (evt.e == GameModeM3::Event::SessionEnd) OnLevelFinished(evt.arg == GameModeM3::ARG_SESSION_WON);
}

void M3Assistant::AttachToM3Meta(GameModeM3& m3_meta_game) {
  on_event =
      m3_meta_game.events.OnEvent.Subscribe([this](const GameModeM3::EventData& evt) { OnM3MetaGameEvent(evt); });
}

void M3Assistant::DetachFromM3Meta(GameModeM3&) {
  on_event.Leave();
}

}  // namespace game
