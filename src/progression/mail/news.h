// News are the letters that come with the configuration. Everybody who was a player before a letter's time began
// receives it when the save is next loaded.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "engine/base/event.h"
#include "records/progression/rewards.h"
#include "records/save/player.h"
#include "records/shared/shared.h"
#include "save/persistent.h"

namespace game {

namespace NewsHelper {

constexpr std::uint32_t STORAGE_TIME = 1209600;  // for so long after its end an unread item is kept

struct Reader {
  std::uint32_t reg_time = 0;
  EnumPlatform platform{};
  EnumLanguage language{};
  bool always_actual = false;  // whatever the others say
};

const ConfNewsItem* FindItem(const ConfNews& conf, std::uint32_t id);
bool IsValid(const ConfNewsItem& item, std::uint32_t now);
bool IsActualForPlayer(const ConfNewsItem& item, const Reader& reader);
bool IsExpired(const ConfNews& conf, std::uint32_t id, std::uint32_t now, const Reader& reader);
DataNews MakeNews(const ConfNewsItem& item, std::uint32_t now, EnumNewsStatus status);
inline bool IsUnread(const DataNews& row) {
  return row.status == EnumNewsStatus::Unread;
}

}  // namespace NewsHelper

class News final : public IPersistent {
 public:
  using Number = std::function<std::uint32_t()>;

  News(Number time_getter, const ConfNews& config_news, Number player_reg_time_getter, bool news_always_actual,
       std::function<EnumPlatform()> platform_getter, std::function<EnumLanguage()> language_getter);

  void Init(std::vector<DataNews> rows, std::uint32_t now);
  std::uint32_t CountUnreadNews() const;
  bool TryFindFirstUnreadNews(DataNews& first) const;  // the one that began first
  void ReadNews(const DataNews& read);
  static bool IsAvailable(const ConfNewsItem* item);  // in this version of the game

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

  Event<const std::vector<ItemAmount>&> OnGetNewsReward;
  const ConfNews& config_news;

 private:
  void CheckExpiredNews(std::uint32_t now, const NewsHelper::Reader& reader);
  void AddNews(std::uint32_t now, const NewsHelper::Reader& reader);
  const ConfNewsItem* ItemToRead(const DataNews& row) const;  // none unless it is unread and available

  const Number time_getter, player_reg_time_getter;
  const std::function<EnumPlatform()> platform_getter;
  const std::function<EnumLanguage()> language_getter;
  const bool news_always_actual;
  std::vector<DataNews> list;  // as they came; none is ever removed
};

}  // namespace game
