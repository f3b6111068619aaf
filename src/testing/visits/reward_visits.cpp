#include "account/profile/player_profile.h"
#include "progression/daily_rewards/daily_rewards.h"
#include "progression/daily_rewards/windows/ui_daily_rewards.h"
#include "progression/daily_rewards/windows/ui_monthly_reward.h"
#include "progression/mail/news.h"
#include "progression/mail/promo_code_manager.h"
#include "progression/mail/ui_mail.h"
#include "progression/rewards/windows/ui_absence_reward.h"
#include "progression/rewards/windows/ui_mail_following_link.h"
#include "save/configs.h"
#include "testing/game/played_game.h"
#include "testing/gateway/mail_service.h"
#include "testing/visits/visits.h"
#include "ui/rewards/ui_conditional_reward.h"

namespace game {
namespace {

// The player has come on each of the days before this one.
GameState OnDayOfCalendar(std::uint32_t day, std::string name, std::string about,
                          std::function<void(PlayedGame&)> lead) {
  const auto claim_earlier_days = [day](PlayedGame& game) {
    DailyRewards& rewards = *game.root().daily_rewards;
    for (std::uint32_t ago = day - 1; ago > 0; --ago) {
      const auto then = std::uint32_t(game.now() - ago * game.DAY);
      rewards.CheckIn<EnterRewards>(then);
      rewards.ClaimAll<EnterRewards>(then);
      game.inventory().Add(Configs::ID("@item/stock/monthly_day"), 1);
    }
  };
  return {.name = std::move(name),
          .about = std::move(about),
          .level = 7,
          .knows_everything = true,
          .gets_gifts = true,
          .prepare = claim_earlier_days,
          .lead = std::move(lead)};
}

template <class Window>
GameState WithMail(std::string name, std::string about, const char* icon,
                   std::function<void(PlayedGame&, MailService&)> post) {
  const auto lead = [=](PlayedGame& game) {
    game.ComeHome();
    post(game, game.gateway.Get<MailService>());
    game.Press(icon, 45);
    game.Await<Window>();
  };
  return {.name = std::move(name),
          .about = std::move(about),
          .level = 6,
          .knows_everything = true,
          .with_server = true,
          .lead = lead};
}

void AddGiftVisits(Visits& visits) {
  visits.push_back(OnDayOfCalendar(4, "daily_rewards", "the fourth envelope of the week",
                                   [](PlayedGame& game) { game.Await<UIDailyRewards>(); }));
  visits.push_back(OnDayOfCalendar(4, "monthly_hint", "what the last box of the month holds", [](PlayedGame& game) {
    game.Await<UIDailyRewards>();
    game.Press("reward_04/placeholder");
    game.Step(0.5f);
  }));
  visits.push_back(OnDayOfCalendar(5, "monthly_box", "the first box of the month", [](PlayedGame& game) {
    game.Await<UIDailyRewards>();
    game.Press("green_btn");
    game.Await<UIMonthlyReward>();
  }));
  visits.push_back({.name = "welcome_back",
                    .about = "a gift after a week away",
                    .level = 17,
                    .knows_everything = true,
                    .gets_gifts = true,
                    .lead = [](PlayedGame& game) {
                      game.Restart(8 * game.DAY);
                      game.Await<UIAbsenceReward>();
                    }});
  visits.push_back({.name = "extra_reward",
                    .about = "what a campaign has added",
                    .level = 6,
                    .knows_everything = true,
                    .lead = [](PlayedGame& game) {
                      using enum EnumStock;
                      SettledItems items;
                      for (const EnumStock item :
                           {MONEY, M3_BOOSTER_HAMMER, M3_BOOSTER_GLOVE, M3_BOOSTER_RAINBOW, M3_BOOSTER_HBBOMB,
                            M3_BOOSTER_SLEDGEHAMMER, M3_BOOSTER_DOUBLE_ROCKET})
                        items.push_back(IInventory::MakeItem(std::uint32_t(item), item == MONEY ? 500 : 2));
                      game.ComeHome();
                      game.inventory().Add(items);
                      UIConditionalReward::Open(items, nullptr);
                      game.Await<UIConditionalReward>();
                    }});
}

void AddMailVisits(Visits& visits) {
  constexpr const char* MAIL = "post_anim/post_icon";
  visits.push_back(WithMail<UIMail>("gift_letter", "a gift from the support", MAIL, [](PlayedGame&, MailService& mail) {
    mail.PostGift(EnumStock::MONEY, 500, 1);
    mail.PostGift(EnumStock::M3_BOOSTER_GLOVE, 2, 1);
  }));
  visits.push_back(WithMail<UIMail>("vip_letter", "a gift for a dear guest", "post_vip_anim/post_icon",
                                    [](PlayedGame&, MailService& mail) {
                                      mail.PostGift(EnumStock::MONEY, 2000).purpose = EnumPendingPurpose::RewardForVip;
                                    }));
  visits.push_back(WithMail<UIMailFollowingLink>(
      "link_letter", "an invitation to follow a link", MAIL, [](PlayedGame&, MailService& mail) {
        mail.Post(EnumPendingPurpose::FollowingLink).text_config = "@pendings/testers";
      }));
  visits.push_back(
      WithMail<UIMail>("promo_code", "what a promo code brings", MAIL, [](PlayedGame& game, MailService& mail) {
        mail.IssueCode("PARCEL", Configs::ID("@item/box/promo"), 3, Configs::ID("@pendings/promo"));
        game.root().promo_codes->ProcessPromocode("PARCEL");
      }));
  visits.push_back(WithMail<UIMail>("news", "news with a small gift", MAIL, [](PlayedGame& game, MailService&) {
    News& news = *game.root().news;
    game.root().player_profile->UpdateRegStamp(game.FIRST_DAY);
    news.Init({}, news.config_news.items.at(0).start_stamp);
  }));
}

}  // namespace

void AddRewardVisits(Visits& visits) {
  AddGiftVisits(visits);
  AddMailVisits(visits);
}

}  // namespace game
