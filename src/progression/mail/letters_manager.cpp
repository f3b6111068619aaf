/*
 * Counts the letters that wait and makes the next one to show. The Add methods put the first
 * entries of each feature into one list, and FindFirstLetter takes the latest by GetCtime. Letters
 * are built anew on each call, so the one returned must be read before the next call can be
 * expected to give another. Pendings for VIP players enter neither the count nor the list, and
 * have two methods of their own.
 */
#include "progression/mail/letters_manager.h"

#include <algorithm>

#include "clubs/clubs_hub.h"
#include "progression/mail/letters.h"
#include "progression/mail/news.h"
#include "progression/mail/pendings.h"
#include "progression/mail/promo_code_manager.h"
#include "save/configs.h"
#include "save/settings_of.h"

namespace game {

std::uint32_t LettersManager::GetLettersCount() const {
  using enum EnumPendingPurpose;
  // Uses the same filtered codes as AddPromoCode, so a code held back there isn't counted here
  // either.
  auto count = std::uint32_t(news.CountUnreadNews() + invites.Count() + RedeemedCodes().size());
  for (const auto purpose : {RewardLetter, FollowingLink, TransferClubOwnershipLost, TransferClubOwnershipReceived})
    count += pendings.CountPendings(purpose);
  return count;
}

std::uint32_t LettersManager::GetLettersForVipCount() const {
  return pendings.CountPendings(EnumPendingPurpose::RewardForVip);
}

std::shared_ptr<ILetter> LettersManager::FindFirstLetter() {
  Letters candidates;
  AddNews(candidates);
  AddPendings(candidates);
  AddInvite(candidates);
  AddPromoCode(candidates);
  // Among equal times the first added wins, so news comes before pendings, then invites, then
  // promo codes. With times 100, 300 and 300, the second is taken.
  return candidates.empty() ? nullptr : *std::ranges::max_element(candidates, {}, &ILetter::GetCtime);
}

std::shared_ptr<ILetter> LettersManager::FindFirstLetterForVip() {
  const std::vector<DataPending> group = FirstGroup(EnumPendingPurpose::RewardForVip);
  if (group.empty()) return nullptr;
  return std::make_shared<LetterWithPendingForVip>(pendings, TextsOf(group.front()), group);
}

void LettersManager::AddNews(Letters& candidates) {
  DataNews row;
  if (news.TryFindFirstUnreadNews(row))
    candidates.push_back(std::make_shared<LetterWithNews>(news, row, *NewsHelper::FindItem(news.config_news, row.id)));
}

void LettersManager::AddPendings(Letters& candidates) {
  using enum EnumPendingPurpose;
  // A whole group makes one letter, and its first row chooses the texts.
  if (const auto group = FirstGroup(RewardLetter); !group.empty())
    candidates.push_back(std::make_shared<LetterWithPending>(pendings, TextsOf(group.front()), group));
  if (const auto group = FirstGroup(FollowingLink); !group.empty())
    candidates.push_back(std::make_shared<LetterWithFollowingLink>(pendings, TextsOf(group.front()), group));
  // Here each pending becomes a letter of its own, unlike the groups above.
  for (const auto purpose : {TransferClubOwnershipLost, TransferClubOwnershipReceived})
    for (const DataPending& pending : FirstGroup(purpose))
      candidates.push_back(std::make_shared<LetterWithTransferClubOwnership>(pendings, pending));
}

void LettersManager::AddInvite(Letters& candidates) {
  // Next moves to the first invite and is false when there is none. Later invites wait until this
  // one is claimed.
  if (auto at = invites.GetIterator(); at.Next())
    candidates.push_back(std::make_shared<LetterWithInvite>(invites, *at.invite));
}

void LettersManager::AddPromoCode(Letters& candidates) {
  if (const std::vector<DataPromoCode> codes = RedeemedCodes(); !codes.empty())
    candidates.push_back(std::make_shared<LetterPromoCode>(codes.front(), promo_codes, configs));
}

// A reward that this version of the game doesn't know waits for one that does.
std::vector<DataPromoCode> LettersManager::RedeemedCodes() const {
  std::vector<DataPromoCode> redeemed;
  for (std::size_t i = 0; i < promo_codes.HistoryGetCount(); ++i) {
    DataPromoCode code = promo_codes.HistoryGetAt(i);
    // An id of 0 names no reward and passes. Any other id must be found in the configs; if it
    // isn't, the code is left out and its state stays as it was.
    const bool is_known = code.reward_id == 0 || configs.Find<ConfBase>(code.reward_id);
    if (code.reward_state == EnumPromoCodeRewardState::PENDING && is_known) redeemed.push_back(std::move(code));
  }
  return redeemed;
}

std::vector<DataPending> LettersManager::FirstGroup(EnumPendingPurpose purpose) const {
  std::vector<DataPending> group;
  // The result stays empty when nothing of this purpose waits, which is what callers test for.
  if (pendings.CountPendings(purpose) != 0) pendings.TryFindFirstPendings(purpose, group);
  return group;
}

// The servers may name texts that this version of the game lacks; the gift comes all the same.
const ConfPending& LettersManager::TextsOf(const DataPending& pending) const {
  // Tries the texts the pending names, then the VIP texts if it is meant for VIP players, and last
  // the general settings. A VIP pending with an unknown name thus gets the VIP texts, while a
  // reward letter goes straight to the general ones.
  const ConfPending* texts =
      pending.text_config.empty() ? nullptr : configs.FindByStrID<ConfPending>(pending.text_config);
  if (!texts && pending.purpose == EnumPendingPurpose::RewardForVip)
    texts = configs.Find<ConfPending>("@pendings/for_vip");
  return texts ? *texts : SettingsOf<ConfPending>(configs, "@pending");
}

}  // namespace game
