// Warnings of what a player who leaves a level would lose in a tournament.
#include "common/l.h"
#include "common/object_tree.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "core/text/format.h"
#include "engine/motion/animator.h"
#include "match3/mode/result/failed_bubble.h"
#include "match3/session/game_session.h"
#include "records/match3/failed_bubble.h"
#include "ui/motion/open_states.h"
#include "ui/place.h"

namespace game {
namespace {

// The index is the medal's number minus 1; ShowMedalAtStake relies on this order.
constexpr const char* MEDAL_MARKS[] = {"bubble/medal_1_to_2", "bubble/medal_2_to_3", "bubble/medal_3_to_4"};

std::string MedalText(EnumTmntMedal medal) {
  // Callers sort out None and Wooden through MedalAtStake first, so those don't end up with the
  // bronze text.
  switch (medal) {
    case EnumTmntMedal::Golden:
      return L::T("Ой! Если сдашься сейчас,\nто уже не получишь золотую медаль на этом уровне!");
    case EnumTmntMedal::Silver:
      return L::T("Ой! Если сдашься сейчас,\nто уже не получишь серебряную медаль на этом уровне!");
    default: return L::T("Ой! Если сдашься сейчас,\nто уже не получишь бронзовую медаль на этом уровне!");
  }
}

// ShowMedalAtStake marks the medal that the player would lose: after giving up, at best the next one is left.
void ShowMedalAtStake(Place bubble, EnumTmntMedal medal) {
  // All three are set, not just the matching one, so marks that were visible before are hidden. A
  // medal with the number 2 leaves medal_2_to_3 alone in view.
  for (int i = 0; i < 3; ++i) bubble[MEDAL_MARKS[i]].Show(i + 1 == int(medal));
}

EnumTmntMedal MedalAtStake(const TmntIndividual* tmnt) {
  // Null is allowed, so a caller can pass on the result of a failed dynamic_cast. Wooden becomes
  // None, which callers take as nothing to lose.
  const EnumTmntMedal medal = tmnt ? tmnt->GetExpectedCurrentMedal() : EnumTmntMedal::None;
  return medal == EnumTmntMedal::Wooden ? EnumTmntMedal::None : medal;
}

void SetCounter(SceneObject& spot, std::uint32_t amount) {
  // The counter is looked up from the spot's parent, not from the spot, so the spot must have one.
  Place(*spot.Parent())["counter"].Write(Format("x{0}", {amount}));
}

void SetText(SceneObject& spot, std::string text) {
  // The text is looked up from three levels above the spot. Each of these parents has to exist, so
  // moving the spot within the layout breaks this path.
  Place(*spot.Parent()->Parent()->Parent())["text"].Write(std::move(text));
}

bool SetFailedBubbleForIndividual(SceneObject& failed_bubble, const TmntIndividual& tmnt) {
  const EnumTmntMedal medal = MedalAtStake(&tmnt);
  // Returns before CreateBubble, so nothing is built when no medal is at stake.
  if (medal == EnumTmntMedal::None) return false;
  const Place bubble = UIM3FailedBubble::CreateBubble(failed_bubble, "ui/m3_failed_bubble/failed_bubble_assembly",
                                                      "failed_bubble_assembly");
  ShowMedalAtStake(bubble, medal);
  bubble["bubble/text"].Write(MedalText(medal));
  return true;
}

bool SetFailedBubbleForBugz(SceneObject& failed_bubble, const TmntBugz& tmnt) {
  if (tmnt.last_score == 0) return false;
  const Place bubble =
      UIM3FailedBubble::CreateBubble(failed_bubble, "ui/m3_failed_bubble/failed_bubble_bug", "failed_bubble_bug");
  bubble["bubble/text"].Write(L::T("Ой! Если сдашься сейчас,\nто потеряешь всех накопленных жуков на этом уровне!"));
  bubble["bubble/bug_icon_container/bug_counter"].Write(Format("x{0}", {tmnt.last_score}));
  return true;
}

}  // namespace

ITmnt* UITmntHelper::FindAtStake(const M3GameSession& session, bool is_lost) {
  // The order is a priority: when the level counts in several tournaments, the first one found
  // here is returned.
  if (ITmnt* const tmnt = TmntExtensions::FindCounting<TmntIndividual>(session)) return tmnt;
  if (ITmnt* const tmnt = is_lost ? TmntExtensions::FindCounting<TmntBakeryMarathon>(session) : nullptr) return tmnt;
  if (ITmnt* const tmnt = TmntExtensions::FindCounting<TmntBugz>(session)) return tmnt;
  // Unlike the others, the rush is returned without asking whether it is active.
  // TryShowFailedBubbleTmntRainbowRush sorts out a closed one itself.
  return session.FindLastAttachedTmnt<TmntRainbowRush>();
}

SceneObject* UITmntHelper::TryShowFailedBubbleTmntIndividual(const ConfUIM3FailedBubble& conf, SceneObject& root,
                                                             const ITmnt* active_tmnt) {
  // Null or a tournament of another kind gives None and ends below without a bubble. The other
  // TryShow functions check their cast in the same way, so each can be tried with whatever
  // tournament is at hand.
  const EnumTmntMedal medal = MedalAtStake(dynamic_cast<const TmntIndividual*>(active_tmnt));
  if (medal == EnumTmntMedal::None) return nullptr;
  SceneObject& bubble = UIM3FailedBubble::CreateBubble(root, conf.bubble_s7.icon, "failed_bubble_assembly");
  ShowMedalAtStake(bubble, medal);
  SetText(root, MedalText(medal));
  return &bubble;
}

SceneObject* UITmntHelper::TryShowFailedBubbleTmntBugz(const ConfUIM3FailedBubble& conf, SceneObject& root,
                                                       const ITmnt* active_tmnt) {
  const auto* const tmnt = dynamic_cast<const TmntBugz*>(active_tmnt);
  if (!tmnt || tmnt->last_score == 0) return nullptr;
  SetCounter(root, tmnt->last_score);
  return &UIM3FailedBubble::CreateBubble(root, conf.bubble_f4.icon, "failed_bubble_bug");
}

SceneObject* UITmntHelper::TryShowFailedBubbleTmntRainbowRush(const ConfUIM3FailedBubble& conf, SceneObject& root,
                                                              const ITmnt* active_tmnt) {
  const auto* const rush = dynamic_cast<const TmntRainbowRush*>(active_tmnt);
  // A closed race can't lose its score any more, and a score of 0 leaves nothing to warn of.
  if (!rush || rush->IsClosed() || rush->GetScoreFofCurLevel() == 0) return nullptr;
  SetCounter(root, rush->GetScoreFofCurLevel());
  return &UIM3FailedBubble::CreateBubble(root, conf.bubble_s8.icon, "failed_bubble_rainbow_rush");
}

SceneObject* UITmntHelper::TryShowFailedBubbleTmntBakeryMarathon(const ConfUIM3FailedBubble& conf, SceneObject& root,
                                                                 const ITmnt* active_tmnt) {
  const auto* const marathon = dynamic_cast<const TmntBakeryMarathon*>(active_tmnt);
  // The streak rises only when a level is won, so during a level it counts the wins before it.
  if (!marathon || marathon->GetWinStreak() == 0) return nullptr;
  const Place bubble = UIM3FailedBubble::CreateBubble(root, conf.bubble_s11.icon, "fb_bakery_marathon");
  // Here the counter is part of the new bubble, so SetCounter, which writes next to root, isn't
  // used.
  bubble["bubble/cake_icon_container/cake_counter"].Write(Format("x{0}", {marathon->GetWinStreak()}));
  SetText(root, L::T("Ой! Если сдашься сейчас,\nтвоя цепочка побед прервется!"));
  return bubble;
}

bool UITmntHelper::ShowFailedBubbleIfNecessary(SceneObject& failed_bubble, const ITmnt* active_tmnt) {
  // A bubble already in view is left as it is, so repeated calls don't build a second one. They
  // return false: true means that it was opened by this call.
  if (failed_bubble.IsActiveSelf()) return false;
  const auto* const individual = dynamic_cast<const TmntIndividual*>(active_tmnt);
  const auto* const bugz = dynamic_cast<const TmntBugz*>(active_tmnt);
  // At most one bubble is built, as || stops at the first that returns true. Other kinds of
  // tournaments fail both casts and show nothing on this path.
  const bool shows = (individual && SetFailedBubbleForIndividual(failed_bubble, *individual)) ||
                     (bugz && SetFailedBubbleForBugz(failed_bubble, *bugz));
  if (!shows) return false;
  // Turned on only after one of the two has filled it, so a player with nothing at stake doesn't
  // see an empty bubble.
  failed_bubble.SetActive(true);
  OpenOnce(GetChild<Animator>(failed_bubble));
  return true;
}

}  // namespace game
