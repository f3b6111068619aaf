/*
 * Shows the lives waiting for the player and hands them out, with a rewarded video as another
 * source. AfterStart hides the panels and starts CheckIncomingGifts, which settles on the join
 * panel, the list of gifts or the empty inbox, or gives up when the servers fail. ShowGifts groups
 * the mail kept in clubs_hub().gifts into sets, one entry each. Gifts and videos both end in
 * GrantLives, which commits the analytics event that its caller has begun.
 */
#include "clubs/windows/ui_club_gifts.h"

#include <algorithm>
#include <utility>

#include "account/social/social_player_manager.h"
#include "analytics/game_analytics.h"
#include "clubs/clubs_helper.h"
#include "clubs/clubs_hub.h"
#include "clubs/windows/member_pictures.h"
#include "clubs/windows/ui_clubs_helper.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "engine/canvas/label.h"
#include "engine/canvas/rect_transform.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/stock_regenerators.h"
#include "progression/progression_windows.h"
#include "records/clubs/settings.h"
#include "records/net/club_calls.h"
#include "shop/ads/rewarded_ads_util.h"
#include "ui/place.h"
#include "ui/ui.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

constexpr const char* AD_TEXT = "Посмотрите короткую рекламу - получите жизни бесплатно!";

bool LivesAreFull() {
  return G::self->player_lives->IsMax();
}

}  // namespace

void UIClubGifts::Open() {
  UI::OpenAsync<UIClubGifts>().Forget();
}

void UIClubGifts::AfterStart() {
  Text("title/text", L::T("Подарки"));
  SetupNoGiftsPanel();
  SetupJoinPanel();
  // Must be read before RefreshAdButtons first resizes the frame, as later heights are worked out
  // from it.
  ads_dialog_background_reference_height = PanelPart("")["frame"].As<RectTransform>().Size().y;
  for (const char* hidden :
       {"gift_list_scroll_view", "scrolling_plate", "gift_list_scroll_view/viewport/bubbles/bubble"})
    PanelPart(hidden).Hide();
  CheckIncomingGifts().Forget();
  RefreshAdButtons();
}

void UIClubGifts::SetupNoGiftsPanel() {
  PanelPart("no_gifts").Hide();
  Text("no_gifts/text", L::T("Члены вашего клуба пока не прислали вам жизни"));
  const Place ad = PanelPart("no_gifts/btn_container/orange_btn");
  ad["image/text"].Write(L::T("Получить жизни"));
  ad.OnPress([this, ad] { OnShowAd(ad); });
  const Place ask = PanelPart("no_gifts/btn_container/green_btn");
  ask["image/text"].Write(L::T("Попросить"));
  ask.OnPress([this] { JoinClub(); });
}

// Prepares the panel but leaves it hidden. Where clubs are still locked, the minimum level takes
// the place of the join button.
void UIClubGifts::SetupJoinPanel() {
  const bool are_unlocked = clubs_hub().AreClubsUnlocked(*G::self->m3_levels);
  for (const char* hidden : {"club_join", "club_join/enter_container", "club_join/green_btn"}) PanelPart(hidden).Hide();
  ShowRestriction(!are_unlocked, TellMinLevel());
  const Place join = PanelPart("club_join/plate_anchor/plate/green_btn");
  join.Show(are_unlocked);
  join["image/text"].Write(L::T("Вступить"));
  join.OnPress([this] { JoinClub(); });
  const Place ad = PanelPart("club_join/orange_btn");
  ad["image/text"].Write(L::T("Получить жизни"));
  ad.OnPress([this, ad] { OnShowAd(ad); });
  Text("club_join/text", L::T(AD_TEXT));
}

// Gifts that have come

Task<void> UIClubGifts::CheckIncomingGifts() {
  const Ref self(this);
  // Lives already in the local mail make the membership check needless, so a player without a club
  // can still take them.
  if (!clubs_hub().gifts.HasUnclaimedLifes()) {
    RPC_CLUB_GET_MEMBERSHIP call;
    const bool is_known = co_await clubs_api->Call(call);
    if (!self) co_return;
    if (!is_known) co_return GiveUp();
    if (call.rsp.clubs.empty()) {
      // Shown first, because RefreshAdButtons looks at whether this panel is active.
      PanelPart("club_join").Show();
      co_return RefreshAdButtons();
    }
  }
  const bool goes_on = co_await FetchMail();
  if (goes_on && self) ShowGifts();
}

// Mail that came is merged into the hub's gifts. If the call fails, lives already there are enough
// to go on with; without them it gives up. False also comes back when the window has gone during
// the wait.
Task<bool> UIClubGifts::FetchMail() {
  const Ref self(this);
  RPC_CLUB_GET_MAIL call;
  const bool is_there = co_await clubs_api->Call(call);
  if (!self) co_return false;
  if (is_there) clubs_hub().gifts.SyncWithRemote(call.rsp.gifts);
  if (is_there || clubs_hub().gifts.HasUnclaimedLifes()) co_return true;
  GiveUp();
  co_return false;
}

// A video can be watched without the clubs' servers.
void UIClubGifts::GiveUp() {
  const bool has_video = !LivesAreFull() && G::self->rewarded_ads->IsReady(ADS_PLACEMENT);
  if (!has_video) UIClubsHelper::ShowUIError(Ref(this));
  CloseSelf();
  if (has_video) G::self->idle_mode->ShowMoreLives();
}

// Friends' gifts fill one set at most.
std::vector<UIClubGifts::GiftSet> UIClubGifts::CollectSets(bool from_friends) const {
  const std::size_t most = conf().max_gifts_per_set;
  std::vector<GiftSet> sets;
  for (auto at = clubs_hub().gifts.GetIterator(); at.Next();) {
    if (bool(at.gift->from_friend) != from_friends || at.gift->gift_type != EnumClubGiftType::LIFE) continue;
    // Say a set holds 5 gifts at most: 12 from the club give sets of 5, 5 and 2, while 12 from
    // friends give one set of 5 and the sixth gift ends the loop. A set is made only when a gift
    // is about to go in, so none is empty, which FriendsMessage relies on.
    const bool is_full = !sets.empty() && sets.back().size() >= most;
    if (is_full && from_friends) break;
    if (sets.empty() || is_full) sets.emplace_back();
    sets.back().Add(*at.gift);
  }
  return sets;
}

void UIClubGifts::ShowGifts() {
  gift_sets_count = 0;
  bool has_gifts = false;
  // Friends come first, so their set gets a place before the club's sets use up max_gift_sets.
  for (const bool from_friends : {true, false}) {
    for (const GiftSet& set : CollectSets(from_friends)) {
      has_gifts = true;
      // Sets past the limit are left out of the list but stay unclaimed in the mail.
      if (gift_sets_count < conf().max_gift_sets) AddGiftSet(set, from_friends);
    }
  }
  if (has_gifts) {
    AddAdEntry();
    PanelPart("gift_list_scroll_view").Show();
    PanelPart("scrolling_plate").Show();
  } else {
    PanelPart(clubs_hub().AreClubsUnlocked(*G::self->m3_levels) ? "no_gifts" : "club_join").Show();
  }
  RefreshAdButtons();
}

// Entries

SceneObject& UIClubGifts::AddEntry(std::string message, std::size_t amount) {
  // The template was hidden by AfterStart, so the copy has to be shown. Both buttons get captions
  // here, and each caller hides the one it doesn't need.
  const Place entry = CloneTpl(PanelPart("gift_list_scroll_view/viewport/bubbles/bubble"));
  entry.Show();
  entry["plate/message_text"].Write(std::move(message));
  entry["plate/gift_counter_container/gift_counter/text"].Write(std::to_string(amount));
  entry["plate/save_btn/image/txt1"].Write(L::T("Принять"));
  entry["plate/receive_btn/image/txt1"].Write(L::T("Получить"));
  return entry;
}

void UIClubGifts::AddGiftSet(const GiftSet& set, bool from_friends) {
  ++gift_sets_count;
  const Place entry =
      AddEntry(from_friends ? FriendsMessage(set) : L::T("Члены вашего клуба прислали вам жизни!"), set.size());
  entry["plate/receive_btn"].Hide();
  const Place accept = entry["plate/save_btn"];
  // Keeps a copy of the set, as the one passed in lives only as long as the loop in ShowGifts.
  accept.OnPress([this, set, accept] { TakeGiftSet(set, accept); });

  const Place senders = entry["plate/allies_container"];
  // With 3 gifts and a limit of 5, slots 01 to 03 are shown and 04 and 05 hidden; a slot absent
  // from the layout is passed over.
  for (std::size_t i = 0; i < conf().max_gifts_per_set; ++i)
    if (const Place slot = senders.Find("avatar_container_0" + std::to_string(i + 1))) slot.Show(i < set.size());
  DrawSenders(set, senders).Forget();
}

// One friend may have sent a life on each of several days.
std::string UIClubGifts::FriendsMessage(const GiftSet& set) const {
  const DataClubGift& first = set[0];
  if (first.sender_name.empty()) return L::T("Ваши друзья прислали вам жизни!");
  // Two gifts from one friend name that friend alone and speak of lives; a second sender_id brings
  // in the other friends.
  const bool has_other_senders =
      std::ranges::any_of(set, [&first](const DataClubGift& gift) { return gift.sender_id != first.sender_id; });
  const char* const from_one = set.size() > 1 ? "<friend_name>{0}</friend_name> прислал вам жизни!"
                                              : "<friend_name>{0}</friend_name> прислал вам жизнь!";
  return L::T(
      has_other_senders ? "<friend_name>{0}</friend_name> и еще несколько друзей прислали вам жизни!" : from_one,
      {Label::Literal(first.sender_name)});
}

// The servers may leave out who is unknown to them, and tell only once of a friend who has sent several lives.
Task<void> UIClubGifts::DrawSenders(GiftSet set, Place container) {
  // The set and container come by value because the coroutine outlives the call that started it.
  // Both window and container are tested after the wait.
  const Ref self(this);
  std::vector<std::uint32_t> ids;
  for (const DataClubGift& gift : set) ids.push_back(gift.sender_id);
  const std::vector<SocialPlayer> players = co_await SocialPlayerManager::GetSocialPlayers(std::move(ids));
  if (!self || !container) co_return;
  // Zero stands for no known club; the test below keeps it from matching a sender whose id is 0.
  const std::uint32_t leader = clubs_hub().last_club ? clubs_hub().last_club->owner_id : 0;
  for (std::size_t i = 0; i < set.size(); ++i) {
    const std::uint32_t sender = set[i].sender_id;
    if (const Place slot = container.Find("avatar_container_0" + std::to_string(i + 1)))
      MemberPictures::Of(*this).DrawMember(ClubsHelper::FindSocialPlayer({{}, sender, {}}, players), slot,
                                           leader != 0 && sender == leader);
  }
}

// Advertisements

void UIClubGifts::AddAdEntry() {
  if (!G::self->rewarded_ads->IsReady(ADS_PLACEMENT)) return;
  const Place entry = AddEntry(L::T(AD_TEXT), ADS_LIVES_REWARD);
  for (const char* hidden : {"plate/allies_container", "plate/save_btn"}) entry[hidden].Hide();
  const Place receive = entry["plate/receive_btn"];
  receive.Show();
  receive.OnPress([this, receive] { OnShowAd(receive); });
}

void UIClubGifts::RefreshAdButtons() {
  const bool is_ready = G::self->rewarded_ads->IsReady(ADS_PLACEMENT),
             is_joining = PanelPart("club_join")->IsActiveSelf();
  for (const char* path : {"no_gifts/btn_container/orange_btn", "club_join/orange_btn", "club_join/text"})
    PanelPart(path).Show(is_ready);
  // In the empty inbox the ask button stands in for the video button, so one of the two is shown.
  if (!is_joining) return PanelPart("no_gifts/btn_container/green_btn").Show(!is_ready);
  auto& frame = PanelPart("")["frame"].As<RectTransform>();
  // Works from the stored height, not the current one, so repeated calls don't shrink the frame
  // further. With a stored 900, it is 900 while a video is ready and 800 otherwise.
  frame.SetSize({frame.Size().x, ads_dialog_background_reference_height - (is_ready ? 0 : ADS_HINT_LAYOUT_HEIGHT)});
}

void UIClubGifts::OnShowAd(SceneObject& button) {
  if (LivesAreFull())
    return UIClubsHelper::ShowFloatingMessage(PanelPart(""), "club_dialog_pivot",
                                              L::T("У тебя максимальное количество жизней"));
  // The window may close before the ad ends, so the callback holds a Ref and tests it.
  RewardedAdsUtil::HandleAdButton(button, *G::self->rewarded_ads, ADS_PLACEMENT,
                                  [self = Ref(this)](const AdShowResult& result) {
                                    if (self) self->OnAdComplete(result);
                                  });
}

void UIClubGifts::OnAdComplete(const AdShowResult& result) {
  if (result.IsCancelled()) return;
  if (!result.IsSuccess()) return RewardedAdsUtil::HandleImpressionError(result, -1);
  GameAnalytics::EventBegin(GameAnalytics::MakeAdEvent(result));
  GrantLives(ADS_LIVES_REWARD, 0);
}

// Lives

void UIClubGifts::TakeGiftSet(const GiftSet& set, SceneObject& button) {
  // Refuses before claiming, so the gifts stay in the mail for later.
  if (LivesAreFull()) return ActivateGiftMessage(button);
  const GiftSet claimed = clubs_hub().gifts.Claim(set, EnumClubGiftType::LIFE);
  // Leaves before the event begins, since GrantLives, which commits it, wouldn't be reached.
  if (claimed.empty()) return;
  const std::int64_t lives = G::self->player_inventory->GetTotalAmount(EnumStock::M3_LIFE),
                     missing = G::self->player_lives->max_value() - lives;
  GameAnalytics::EventBegin<EventClubClaimGift>();
  // Lives are capped at what is missing, but all claimed gifts are spent: with 3 lives of 5 and a
  // count of 4, 2 lives are added and 4 gifts go.
  GrantLives(std::min<std::int64_t>(claimed.Count(), missing), claimed.Count());
}

void UIClubGifts::GrantLives(std::int64_t lives, std::int64_t spent_gifts) {
  G::self->player_lives->Add(lives);
  // Videos pass 0 here, as no gift pays for them.
  if (spent_gifts > 0) G::self->player_inventory->Spend(EnumStock::CLUB_GIFT, spent_gifts);
  // Committed after both stock changes, so that they fall within the event, and before the save.
  GameAnalytics::EventCommit();
  G::self->SaveStateAsync().Forget();
  FlowIntoLivesReward(*this, lives);
}

}  // namespace game
