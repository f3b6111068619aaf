/*
 * Shows an event's rewards as a horizontal track with one card per milestone, a bar along the
 * cards and, if the last reward calls for it, a podium. cards[i] stands for milestone i
 * throughout, and rewards_claimed divides the cards already won from those ahead. SafeStart builds
 * the cards and the podium at once; the bar and the scroll position wait a frame for the layout,
 * and new progress waits until the window is open. When progress reaches a reward, the track
 * claims it, fills the bar as part of its closing animation and gives way to the window that
 * presents it.
 */
#include "events/shop/ui_gvnt_reward_track.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "common/g.h"
#include "common/l.h"
#include "engine/canvas/layout_group.h"
#include "engine/canvas/scroll_view.h"
#include "events/decor/decor_stage.h"
#include "events/decor/ui_festive_decor_placement.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "events/rewards/ui_gvnt_booster_box_reward.h"
#include "events/shop/clip_step.h"
#include "events/shop/milestone_claims.h"
#include "events/ui/gvnt_helper.h"
#include "events/windows/gvnt_windows.h"
#include "progression/inventory/inventory.h"
#include "records/progression/items.h"
#include "records/progression/rewards.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "ui/motion/tween.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/sound/sound.h"
#include "ui/ui_extensions.h"
#include "ui/windows/input_lock.h"

namespace game {
namespace {

constexpr const char* PODIUM = "podium_anchor/podium";

// The card templates do not all have the same parts, so a path that is missing is passed over.
void ShowIfThere(Place object, std::string_view path, bool shown) {
  if (const Place part = object.Find(path)) part.Show(shown);
}

}  // namespace

void UIGvntRewardTrack::SafeStart() {
  gvnt_dm = &dynamic_cast<const IGvntDecorateMansion&>(*base_gvnt);
  shop = &base_gvnt->hub.configs->Get<ConfGvntDecorShop>(gvnt_dm->GetShopId());
  progress = &base_gvnt->progress();
  // The rest needs at least one milestone: cards.back(), the podium's last index and the clamp to
  // the count less one have no meaning on an empty track.
  if (GetMilestonesCount() == 0) throw Error("The track of the event has no rewards");
  root = Part(base_gvnt->ui_paths.shop_root);
  scroll_rect = &root["content/scroll_view"].As<ScrollView>();
  scroll_rect->SetEnabled(!tutorial_mode);
  content = &scroll_rect->content->Owner();
  SetupButtons();
  SetupTopMessage();
  GvntWindows::ShowTimeLeft(root["time_counter/text"], *base_gvnt);
  // InitPodium takes a picture from the last card, so the cards have to be filled before it runs.
  AddCards();
  InitPodium();
  GvntExtensions::PostponeReminder(*base_gvnt);
  StartRoutine(ShowWhenDrawn());
  StartRoutine(ShowNewWhenOpen());
}

std::int32_t UIGvntRewardTrack::GetMilestonesCount() const {
  return progress->GetRewardsCount();
}

// index must lie between 0 and GetMilestonesCount() - 1, since the reward is dereferenced at once.
const UIGvntRewardTrack::Items& UIGvntRewardTrack::GetMilestoneReward(std::int32_t index) const {
  return *progress->GetRewardAt(index);
}

std::int32_t UIGvntRewardTrack::GetMilestoneRequiredProgress(std::int32_t index) const {
  return std::int32_t(progress->GetRewardProgress(index));
}

void UIGvntRewardTrack::SetupButtons() {
  root["title/text"].Write(base_gvnt->GetTitle());
  root["close_btn"].OnPress([this] { OnExit(); });
  root["info_btn"].OnPress([this] { base_gvnt->ui_actions.Info(); });
  // The button is searched for below the root at whatever depth, so a layout may place it freely
  // or leave it out.
  if (const Place view = FindChildRecursive(*root, "view_btn")) {
    view.Show(LeadsToSquare() || GvntMilestones::HasPreview(*base_gvnt, *shop));
    view.OnPress([this] { PreviewAction(); });
  }
}

void UIGvntRewardTrack::SetupTopMessage() {
  const Place message = root["content/top_message"];
  message["gifts_message_anim/plate_01/text_01"].Write(base_gvnt->texts.shop_description());
  const std::int32_t count = progress->GetRewardsCount();
  // This counter shows claimed rewards, not the progress towards the next one. The cap keeps it
  // within the track: 11 claimed of 10 reads 10/10.
  if (message.Find("gifts_message_anim/plate_01/text_counter"))
    message["gifts_message_anim/plate_01/text_counter"].Write(
        L::T("Собрано декора {0}/{1}", {std::min(progress->rewards_claimed, count), count}));
  message.As<Animator>().SetTrigger("open");
}

void UIGvntRewardTrack::AddCards() {
  // The templates themselves stay hidden; MakeCard clones them and turns the clones on.
  for (const char* tpl : {"card", "card_with_gift", "card_with_final_gift"}) content[tpl].Hide();
  for (std::int32_t i = 0; i < GetMilestonesCount(); ++i) {
    const SeparatedGvntItems reward =
        GvntExtensions::SeparateAllGvntItems(GetMilestoneReward(i), *base_gvnt->hub.configs);
    // The card must be in the list before FillCard runs, because that calls UpdateCard, which
    // reads cards.at(index).
    cards.push_back(&MakeCard(i, reward));
    FillCard(*cards.back(), i, reward);
  }
}

SceneObject& UIGvntRewardTrack::MakeCard(std::int32_t index, const SeparatedGvntItems& reward) {
  // Being last outweighs having a gift. Of 10 milestones, index 9 gets the final template whatever
  // it holds; index 4 gets the gift template if it gives boxes or other items, and the plain one
  // if it gives just a decor.
  const bool is_last = index + 1 == GetMilestonesCount(), has_gift = !reward.other.empty() || !reward.boxes.empty();
  SceneObject& card = CloneTpl(content[is_last ? "card_with_final_gift" : has_gift ? "card_with_gift" : "card"]);
  card.SetActive(true);
  return card;
}

void UIGvntRewardTrack::FillCard(Place card, std::int32_t index, const SeparatedGvntItems& reward) {
  Configs& configs = *base_gvnt->hub.configs;
  const Place plate = card["plate"];
  const auto present = [&](const std::string& name, const std::string& icon) {
    plate["text_title"].Write(name);
    plate["icon"].Draw(icon, SpriteFit::PreserveHeight);
  };
  // The first kind found names the card: a reward with a festive decor and a box is titled after
  // the decor, and the box is left to the gift icon below.
  if (!reward.festive_decor.empty()) {
    const auto& decor = configs.Get<ProtoFestiveDecor>(reward.festive_decor.front().proto_id);
    present(decor.name(), decor.showcase_icon);
  } else if (!reward.geo_society_decor.empty()) {
    const auto& decor = configs.Get<ProtoGeoSocietyDecor>(reward.geo_society_decor.front().proto_id);
    present(decor.name(), decor.icon);
  } else if (!reward.dresses.empty()) {
    const auto& dress = configs.Get<ProtoDress>(reward.dresses.front().proto_id);
    present(dress.name(), dress.icon);
  } else if (!reward.boxes.empty()) {
    // A box or a plain gift sets the title alone, so the picture that the template came with
    // stays.
    plate["text_title"].Write(configs.Get<ProtoBoosterBox>(reward.boxes.front().proto_id).name());
  } else {
    plate["text_title"].Write(L::T("Подарок"));
  }
  if (plate.Find("progress_currency_counter"))
    plate["progress_currency_counter"].Write(std::to_string(GetMilestoneRequiredProgress(index)));
  // One geo society decor does not bring up this icon, but two do, as does a dress or an avatar.
  ShowIfThere(plate, "icon_final_gift",
              !reward.dresses.empty() || !reward.avatars.empty() || reward.geo_society_decor.size() > 1);
  UpdateCard(index);

  Items gifts = reward.boxes;
  gifts.insert(gifts.end(), reward.other.begin(), reward.other.end());
  if (const Place gift = plate.Find("icon_gift")) {
    gift.Show(!gifts.empty());
    if (!gifts.empty()) {
      // The look is capped at the last child: look 5 with 4 sprites gives 3. LookOfGift may read
      // boxes.front(), because gifts is not empty here, so boxes cannot be empty when other is.
      UIExtensions::SelectBoxSprite(gift, std::min(LookOfGift(index, reward), gift->ChildCount() - 1));
      tooltips.Add(Part("gift_message_bonus_bank"), gift, gifts);
    }
  }
  if (index < progress->rewards_claimed) return;  // a campaign adds to what is still to be won
  // Milestones are numbered from 1 in this call, so index 0 is passed as 1.
  UIGvntHelper::SetupConditionalReward(*base_gvnt->hub.conditional_rewards, base_gvnt->info.type, card,
                                       std::uint32_t(index + 1));
}

// A gift has the colour of the window that will open it: boxes of boosters may have one of their own.
std::int32_t UIGvntRewardTrack::LookOfGift(std::int32_t index, const SeparatedGvntItems& reward) const {
  const GvntUIActions& actions = base_gvnt->ui_actions;
  // The box window's own colours apply if boxes are the whole of the gift and the event has that
  // window. In other cases the milestone's index in the shop decides.
  const bool is_box = reward.other.empty() && actions.Has(actions.conf.booster_box_reward);
  return is_box ? GvntExtensions::GetBoosterBoxIndex(*base_gvnt, base_gvnt->hub, reward.boxes.front().proto_id,
                                                     UIGvntBoosterBoxReward::BOOSTER_BOX_VARIANTS_AMOUNT)
                : GvntExtensions::GetBoxIndex(*shop, *base_gvnt->hub.configs, index);
}

void UIGvntRewardTrack::UpdateCard(std::int32_t index) {
  const Place plate = Place(*cards.at(std::size_t(index)))["plate"];
  // With 3 claimed, cards 0 to 2 are done and card 3 is not. Both groups of marks are set either
  // way, so a card can be refreshed later, as the bar's callback does.
  const bool is_done = index < progress->rewards_claimed;
  for (const char* mark : {"progress_earned_tag", "done_mark"}) ShowIfThere(plate, mark, is_done);
  for (const char* mark : {"progress_currency_counter", "progress_candlecane_icon", "counter"})
    ShowIfThere(plate, mark, !is_done);
}

// A card has one of two parts to mark it as won, and the tag is preferred. Callers keep the result
// in a Ref and test it before a bounce, since the animation plays later.
SceneObject& UIGvntRewardTrack::CardMark(std::int32_t index) {
  const Place card = *cards.at(std::size_t(index));
  const Place tag = card.Find("plate/progress_earned_tag");
  return tag ? tag : card["plate/done_mark"];
}

void UIGvntRewardTrack::InitPodium() {
  const Place podium = FindPart(PODIUM);
  if (!podium) return;
  const std::int32_t last = GetMilestonesCount() - 1;
  const SeparatedGvntItems reward =
      GvntExtensions::SeparateAllGvntItems(GetMilestoneReward(last), *base_gvnt->hub.configs);
  podium.Show(!reward.dresses.empty() || HasPodium(reward));
  if (!podium->IsActiveSelf()) return GvntWindows::TakeTheMiddle(*root);
  podium["counter_plate/counter_text"].Write(std::to_string(GetMilestoneRequiredProgress(last)));
  podium["plate_with_text/text"].Write(L::T("Финальная награда!"));
  if (podium["plate_with_text"]->Get<Button>()) podium["plate_with_text"].OnPress([this] { ScrollToLastReward(); });
  // A prize that is not a dress borrows the picture already drawn on the last card.
  if (const Place prize = podium.Find("prize"); prize && reward.dresses.empty()) {
    prize.Show();
    prize.Draw(*Place(*cards.back())["plate/icon"].As<Image>().sprite, SpriteFit::FitInto);
  }
  const Place pivot = FindPart("texture_render/pivot");
  // The character needs both a dress to wear and a pivot to stand on. Without them
  // podium_character stays empty, which is why OnClose tests it.
  if (reward.dresses.empty() || !pivot) return;
  const auto& dress = base_gvnt->hub.configs->Get<ProtoDress>(reward.dresses.back().proto_id);
  podium_character.emplace(pivot, *this, dress, *base_gvnt->hub.configs, *G::self->equipment_manager);
  podium_character->SetupCharacterAvatar(podium_character->GetDefaultSkinId(dress.character));
}

// The cards have their places now.
Task<void> UIGvntRewardTrack::ShowWhenDrawn() {
  co_await NextFrame();
  // The callback stores how far the bar has been shown, which is where it starts at the next
  // opening. It also refreshes the last claimed card: 4 claimed gives index 3, and none claimed is
  // clamped from -1 to 0.
  progress_bar.Setup(*content, cards, [this](std::int32_t seen) {
    progress->progress_last_seen = seen;
    UpdateCard(std::clamp(progress->rewards_claimed - 1, 0, GetMilestonesCount() - 1));
  });
  // The bar starts where the player last saw it, which leaves the new part for Fill to animate.
  progress_bar.ShowNow(progress_bar.PositionOf(float(progress->progress_last_seen), PlaceOfProgress()),
                       progress->progress_last_seen);
  scroll_rect->SetHorizontalPosition(GetMostRelevantScrollPos());
  saved_scroll_pos = 0;
}

Task<void> UIGvntRewardTrack::ShowNewWhenOpen() {
  co_await GvntWindows::UntilOpen(*this);
  AfterFullOpen();
}

RewardBar::Progress UIGvntRewardTrack::PlaceOfProgress() const {
  const std::int32_t next = NextCard();
  // The stretch of progress before the next card: it begins at the previous card's requirement, or
  // at 0 for the first card. With requirements of 10, 25 and 45 and next at 2, it begins at 25.
  return {next, next > 0 ? progress->GetRewardProgress(next - 1) : 0, float(progress->GetNextRewardProgress())};
}

float UIGvntRewardTrack::GetMostRelevantScrollPos() const {
  if (scroll_to_saved_pos) return saved_scroll_pos;
  const SceneObject& card = *cards.at(std::size_t(FindMostRelevantCard()));
  const float room = scroll_rect->content->Size().x - scroll_rect->View().Size().x;
  // The first card shows the very start of the track, without the offset below. Returning here
  // also avoids dividing by a room of 0.
  if (room <= 0 || &card == cards.front()) return 0;
  // The distance from the content's left edge to the card's left edge. With left 620, a spacing of
  // 20 and a room of 1500, the result is 600 / 1500 = 0.4; a left of 1900 is capped and gives 1.
  const float left =
      card.transform.LocalPosition().x + card.Get<RectTransform>()->LocalRect().x - scroll_rect->content->LocalRect().x;
  return std::min(left - content->Get<HorizontalGroup>()->spacing.x, room) / room;
}

// The track begins a little before the first card that the player still has to win, or to see.
std::int32_t UIGvntRewardTrack::FindMostRelevantCard() const {
  const auto is_new = [this](const SettledItem& item) {
    return IsNew(item.proto_id, GvntExtensions::PlaceOfSeenMark(*gvnt_dm, *base_gvnt->hub.configs, item.proto_id));
  };
  // With 4 of 10 claimed and nothing new among them, the search stops at card 4 and the track
  // begins at 3. Something new on card 1 makes it begin at 0. A track that is claimed and seen to
  // the end starts over from 0.
  const std::int32_t claimed = std::min(progress->rewards_claimed, GetMilestonesCount());
  std::int32_t card = 0;
  while (card < claimed && std::ranges::none_of(GetMilestoneReward(card), is_new)) ++card;
  return card == GetMilestonesCount() ? 0 : std::max(0, card - 1);
}

// IsNew leaves out items without a place in this house: they wait until the player is back in their own.
bool UIGvntRewardTrack::IsNew(std::uint32_t item, std::int32_t index) const {
  Configs& configs = *base_gvnt->hub.configs;
  // An index of 0 or less means no place here, and it is ruled out before IsItemSeen is asked. The
  // item must also be in the inventory and have been given by this event's progress.
  return GvntExtensions::IsShownWhenNew(configs, item) && !DecorStage::IsFromElsewhere(item) &&
         base_gvnt->hub.inventory->Has(item, 1) && index > 0 && !progress->IsItemSeen(index) &&
         progress->HasGiven(item);
}

void UIGvntRewardTrack::SetupNewProgressAnimation() {
  if (!progress->HasNewProgress()) return;
  const std::int32_t next = progress->GetNextRewardProgress(), current = progress->GetCurrentProgress();
  const bool is_reached = progress->ReachesNextReward();
  // The bar stops at the reward even if progress has gone past it: with the reward at 25 and a
  // progress of 32, it fills to 25, and the other 7 are left for a later showing.
  const std::int32_t shown = is_reached ? next : current;
  // Worked out before the claim below, because PlaceOfProgress depends on which reward comes next.
  const float position = progress_bar.PositionOf(float(shown), PlaceOfProgress());
  if (!is_reached) return progress_bar.Fill(position, shown);

  // Read before ClaimNextReward, so that it still names the reward being claimed now.
  const std::int32_t index = progress->rewards_claimed;
  const auto fill = [this, position, shown] { progress_bar.Fill(position, shown); };
  const auto bounce = [mark = Ref(&CardMark(index))] {
    if (mark) UIRewardUtils::Bounce(*mark, 1.2f);
  };
  // Set before CloseSelf, so that the window closes with the bar filling for half a second and the
  // card's mark bouncing.
  anims->AnimationClose =
      UIAnimHelper::Playback::Seq({StepOf(fill, 0.5f), StepOf(bounce, 0.25f), UIAppearAnimations::StateClose});
  GvntMilestones::ClaimNextReward(*base_gvnt, true);
  CloseSelf();
  PresentReward(index);
}

void UIGvntRewardTrack::PresentReward(std::int32_t index) {
  base_gvnt->ui_actions.NewRewardSeq(GetMilestoneReward(index), {.on_close = AfterReward()});
}

// Gives the first card whose reward holds the item, or -1 if the track does not have it.
std::int32_t UIGvntRewardTrack::FindCardWith(std::uint32_t item) const {
  for (std::int32_t i = 0; i < GetMilestonesCount(); ++i)
    if (std::ranges::count(GetMilestoneReward(i), item, &ItemAmount::proto_id) > 0) return i;
  return -1;
}

// The window gives way to what it opens.
void UIGvntRewardTrack::SetupForceApplyRewardAnimation(const NewItem& item) {
  const std::int32_t index = FindCardWith(item.id);
  const bool has_card = index >= 0;
  const auto input_lock = std::make_shared<InputLock>();  // goes with the step that holds it
  Ref<SceneObject> mark;
  if (has_card) {
    mark = &CardMark(index);
    PresentReward(index);
  } else {
    // An item without a card has to be a festive decor, since its config is looked up as one. It
    // is placed by a window of its own, which then leads back to the shop.
    UIFestiveDecorAutoApply::Open(*base_gvnt, base_gvnt->hub.configs->Get<ProtoFestiveDecor>(item.id), *progress,
                                  item.index, GvntWindows::ReturnToShop(*base_gvnt, false));
  }
  const auto bounce = [mark] {
    if (mark) UIRewardUtils::Bounce(*mark, 1.2f);
  };
  Sound::PlayOnceAt("sound/ui/furniture_choose");
  // The empty second step exists to hold input_lock: its copy keeps the lock alive after this
  // method returns. Without a card there is no mark to bounce, so the first step takes no time.
  anims->AnimationClose = UIAnimHelper::Playback::Seq(
      {StepOf(bounce, has_card ? 0.25f : 0), StepOf([input_lock] {}, 0), UIAppearAnimations::StateClose});
}

void UIGvntRewardTrack::SaveScrollPosition() {
  saved_scroll_pos = scroll_rect->HorizontalPosition();
}

void UIGvntRewardTrack::ScrollToEnd(float seconds, std::function<void()> then) {
  // A call made while the flag is set does nothing, and its callback is dropped. The flag stays
  // set after the scroll too, until BounceLastReward clears it.
  if (std::exchange(scrolling_to_last_reward, true)) return;
  Tween::ScrollTo(*scroll_rect, {1, scroll_rect->VerticalPosition()}, seconds, std::move(then));
}

void UIGvntRewardTrack::ScrollToLastReward() {
  // The scroll may outlive the window, so the callback holds a Ref and tests it instead of keeping
  // this.
  const auto bounce = [track = Ref<UIGvntRewardTrack>(this)] {
    if (track) track->StartRoutine(BounceLastReward(track));
  };
  // A second press during the scroll bounces the reward at once instead of starting another
  // scroll.
  scrolling_to_last_reward ? bounce() : ScrollToEnd(0.5f, bounce);
}

Task<void> UIGvntRewardTrack::BounceLastReward(Ref<UIGvntRewardTrack> track) {
  // Both icons are optional. The bounce is relative to the present scale: an icon at 0.8 goes to
  // 0.92.
  for (const char* icon : {"plate/icon", "plate/icon_final_gift"})
    if (const Place part = Place(*track->cards.back()).Find(icon))
      UIRewardUtils::Bounce(part, part->transform.LocalScale().x + 0.12f);
  co_await Seconds(0.25f);
  track->scrolling_to_last_reward = false;
}

void UIGvntRewardTrack::OnClose() {
  // Disposed of before the base class closes the window that the character was set up in.
  if (podium_character) podium_character->Dispose();
  UIGvntShopBase::OnClose();
}

}  // namespace game
