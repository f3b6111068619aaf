/*
 * Turns the news items of the configuration into rows of the player's save and announces their
 * rewards once. Load passes the saved rows to Init, which expires unread rows that no longer apply
 * and then adds or revives those that do. Counting and searching look at the rows again through
 * ItemToRead, so an item meant for a later version has a row but stays hidden. Reading changes the
 * status for good, and Save writes the whole list back.
 */
#include "progression/mail/news.h"

#include <algorithm>
#include <utility>

#include "common/settings.h"
#include "core/text/version_utils.h"
#include "records/save/state.h"

namespace game {
namespace {

// An empty filter lets everybody pass.
template <class T>
bool PassesFilter(const std::vector<T>& filter, T value) {
  return filter.empty() || std::ranges::find(filter, value) != filter.end();
}

}  // namespace

// The pointer leads into the configuration itself, so it is good for as long as the items stay
// where they are.
const ConfNewsItem* NewsHelper::FindItem(const ConfNews& conf, std::uint32_t id) {
  const auto item = std::ranges::find(conf.items, id, &ConfNewsItem::id);
  return item == conf.items.end() ? nullptr : &*item;
}

// The start belongs to the item's time, the end doesn't: with 1000 and 2000 the last valid second
// is 1999.
bool NewsHelper::IsValid(const ConfNewsItem& item, std::uint32_t now) {
  return item.start_stamp <= now && now < item.end_stamp;
}

bool NewsHelper::IsActualForPlayer(const ConfNewsItem& item, const Reader& reader) {
  if (reader.always_actual) return true;
  // Zero means that no registration time is known, and such a player gets nothing. Someone who
  // registered in the very second of the start is too late as well.
  if (reader.reg_time == 0 || reader.reg_time >= item.start_stamp) return false;
  return PassesFilter(item.filter_platform, reader.platform) && PassesFilter(item.filter_language, reader.language);
}

bool NewsHelper::IsExpired(const ConfNews& conf, std::uint32_t id, std::uint32_t now, const Reader& reader) {
  const ConfNewsItem* const item = FindItem(conf, id);
  // An item that has left the configuration counts as expired, and so does one that hasn't begun
  // by the present clock.
  if (!item || !IsActualForPlayer(*item, reader) || now < item->start_stamp) return true;
  // The sum needs 64 bits. An item without an end has the greatest 32-bit stamp, and adding the
  // storage time would wrap it round to 1209599, long past for a real clock.
  return std::uint64_t(item->end_stamp) + STORAGE_TIME <= now;
}

DataNews NewsHelper::MakeNews(const ConfNewsItem& item, std::uint32_t now, EnumNewsStatus status) {
  DataNews row;
  row.id = item.id;
  row.status = status;
  row.ctime = now;
  return row;
}

// The configuration is held by reference and must outlive this object.
News::News(Number time_getter, const ConfNews& config_news, Number player_reg_time_getter, bool news_always_actual,
           std::function<EnumPlatform()> platform_getter, std::function<EnumLanguage()> language_getter)
    : config_news(config_news),
      time_getter(std::move(time_getter)),
      player_reg_time_getter(std::move(player_reg_time_getter)),
      platform_getter(std::move(platform_getter)),
      language_getter(std::move(language_getter)),
      news_always_actual(news_always_actual) {}

void News::Init(std::vector<DataNews> rows, std::uint32_t now) {
  list = std::move(rows);
  const NewsHelper::Reader reader{player_reg_time_getter(), platform_getter(), language_getter(), news_always_actual};
  CheckExpiredNews(now, reader);
  AddNews(now, reader);
}

void News::CheckExpiredNews(std::uint32_t now, const NewsHelper::Reader& reader) {
  // Rows that were read are left alone. If they expired, AddNews could make them unread again, and
  // the reward would be paid twice.
  for (DataNews& row : list)
    if (NewsHelper::IsUnread(row) && NewsHelper::IsExpired(config_news, row.id, now, reader))
      row.status = EnumNewsStatus::Expired;
}

// What expired while the clock was wrong, the game spoke another language or a release left it out comes back.
void News::AddNews(std::uint32_t now, const NewsHelper::Reader& reader) {
  for (const ConfNewsItem& item : config_news.items) {
    if (item.is_fake || !NewsHelper::IsValid(item, now) || !NewsHelper::IsActualForPlayer(item, reader)) continue;
    // There is one row for an id, whatever its status. A row that was read is found here and stays
    // as it is.
    const auto known = std::ranges::find(list, item.id, &DataNews::id);
    if (known == list.end())
      list.push_back(NewsHelper::MakeNews(item, now, EnumNewsStatus::Unread));
    else if (known->status == EnumNewsStatus::Expired)
      known->status = EnumNewsStatus::Unread;
  }
}

bool News::IsAvailable(const ConfNewsItem* item) {
  return item && (item->version.empty() || VersionUtils::Compare(item->version, Settings::VERSION()) <= 0);
}

const ConfNewsItem* News::ItemToRead(const DataNews& row) const {
  const ConfNewsItem* const item = NewsHelper::IsUnread(row) ? NewsHelper::FindItem(config_news, row.id) : nullptr;
  return IsAvailable(item) ? item : nullptr;
}

std::uint32_t News::CountUnreadNews() const {
  return std::uint32_t(std::ranges::count_if(list, [this](const DataNews& row) { return ItemToRead(row) != nullptr; }));
}

bool News::TryFindFirstUnreadNews(DataNews& first) const {
  first.reset();
  const ConfNewsItem* earliest = nullptr;
  for (const DataNews& row : list) {
    const ConfNewsItem* const item = ItemToRead(row);
    // On equal starts the row that stands earlier in the list wins.
    if (!item || (earliest && earliest->start_stamp <= item->start_stamp)) continue;
    earliest = item;
    first = row;
  }
  return earliest != nullptr;
}

void News::ReadNews(const DataNews& read) {
  for (DataNews& row : list) {
    if (row.id != read.id || row.player_id != read.player_id || row.status == EnumNewsStatus::Read) continue;
    // The status changes before the event, so a handler that reads the same news again brings no
    // second reward. An item gone from the configuration is marked as read without one.
    row.status = EnumNewsStatus::Read;
    const ConfNewsItem* const item = NewsHelper::FindItem(config_news, row.id);
    if (item && !item->rewards.empty()) OnGetNewsReward(item->rewards);
  }
}

void News::Load(DataGame& state) {
  Init(state.news, time_getter());
}

void News::Save(DataGame& state) {
  state.news = list;
}

}  // namespace game
