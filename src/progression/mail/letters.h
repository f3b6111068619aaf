// The kinds of letters. Each is made anew from its feature's state and holds copies of its rows; reading it changes
// that state. A letter with a window of its own counts as read when that opens.
#pragma once

#include <utility>

#include "common/settled_items.h"
#include "progression/mail/letter.h"
#include "records/progression/rewards.h"
#include "records/save/clubs.h"
#include "records/save/player.h"
#include "records/save/shop.h"

namespace game {

class ClubInvites;
class Configs;
class News;
class Pendings;
class UAPromoCodeManager;

// Keeps the default CustomShow, so the mail window shows it. The row is a copy, but conf is a
// reference and must outlive the letter.
class LetterWithNews final : public ILetter {
 public:
  LetterWithNews(News& news, const DataNews& data, const ConfNewsItem& conf) : news(news), data(data), conf(conf) {}

  std::string GetTitle() const override { return conf.title(); }
  std::string GetText() const override { return conf.text(); }
  std::string GetSignature() const override { return conf.signature(); }
  std::string GetStatsIdentifier() const override { return "news"; }
  std::uint32_t GetCtime() const override { return data.ctime; }
  SettledItems GetRewards() const override;
  void OnRead() override;

 private:
  News& news;
  const DataNews data;
  const ConfNewsItem& conf;
};

// A group of pendings.
class LetterWithPending : public ILetter {
 public:
  // The list must not be empty, since GetCtime and GetText read its first row. LettersManager
  // builds a letter only from a group it has found to have rows.
  LetterWithPending(Pendings& pendings, const ConfPending& conf, std::vector<DataPending> list)
      : pendings(pendings), conf(conf), list(std::move(list)) {}

  std::string GetTitle() const override { return conf.title(); }
  std::string GetText() const override;
  std::string GetSignature() const override { return conf.signature(); }
  std::optional<std::string> GetLink() const override { return conf.link; }
  std::string GetStatsIdentifier() const override;
  std::uint32_t GetCtime() const override { return list.front().ctime; }
  SettledItems GetRewards() const override;
  void OnRead() override;

 protected:
  Pendings& pendings;
  const ConfPending& conf;
  const std::vector<DataPending> list;
};

// CustomShow settles the rewards, receives the pendings and then opens a window on a copy of this
// letter.
class LetterWithPendingForVip final : public LetterWithPending {
 public:
  using LetterWithPending::LetterWithPending;

  SettledItems GetRewards() const override;
  bool CustomShow(bool last_letter, std::function<void()> OnClose) override;

 private:
  // Empty until CustomShow runs; up to then GetRewards works the rewards out from the list.
  std::optional<SettledItems> given;  // before the letter shows itself
};

// Takes its text from the config alone, ignoring any in the rows, and lists no rewards. OnRead is
// inherited, so opening the window still receives the whole group.
class LetterWithFollowingLink final : public LetterWithPending {
 public:
  using LetterWithPending::LetterWithPending;

  std::string GetText() const override { return conf.text(); }
  SettledItems GetRewards() const override { return {}; }
  bool CustomShow(bool last_letter, std::function<void()> OnClose) override;
};

// Stands for a single pending rather than a group. It needs no title or text, because its own
// window is opened with the pending's purpose, which tells a lost club from a received one.
class LetterWithTransferClubOwnership final : public ILetter {
 public:
  LetterWithTransferClubOwnership(Pendings& pendings, const DataPending& data) : pendings(pendings), data(data) {}

  std::uint32_t GetCtime() const override { return data.ctime; }
  bool CustomShow(bool last_letter, std::function<void()> OnClose) override;
  void OnRead() override;

 private:
  Pendings& pendings;
  // A copy, because CustomShow still needs the purpose after OnRead has reported the pending as
  // complete.
  const DataPending data;
};

// Reading claims the invite, and CustomShow does that before it opens the invitation.
class LetterWithInvite final : public ILetter {
 public:
  LetterWithInvite(ClubInvites& invites, const DataClubInvite& invite) : invites(invites), invite(invite) {}

  std::uint32_t GetCtime() const override { return invite.ctime; }
  bool CustomShow(bool last_letter, std::function<void()> OnClose) override;
  void OnRead() override;

 private:
  ClubInvites& invites;
  // A copy, so the invitation can still be shown once the claim has changed what the feature
  // holds.
  const DataClubInvite invite;
};

// Has no window of its own, so the reward is given when OnRead is called, not when the letter is
// shown.
class LetterPromoCode final : public ILetter {
 public:
  LetterPromoCode(const DataPromoCode& code, UAPromoCodeManager& mgr, Configs& configs);

  std::string GetTitle() const override { return message.title(); }
  std::string GetText() const override { return message.text(); }
  std::string GetSignature() const override { return message.signature(); }
  // The time of redeeming places the letter among the others when LettersManager looks for the
  // newest.
  std::uint32_t GetCtime() const override { return code.redeem_stamp; }
  SettledItems GetRewards() const override { return rewards; }
  void OnRead() override;

 private:
  const DataPromoCode code;
  UAPromoCodeManager& mgr;
  // Rolled once in the constructor, so what GetRewards lists is exactly what OnRead adds. Another
  // letter made from the same code rolls again.
  const SettledItems rewards;
  const ConfPending& message;
};

}  // namespace game
