#include "assets/web/web_image_cache.h"

#include "core/text/format.h"
#include "core/time/date_time.h"
#include "engine/base/log.h"
#include "engine/drawing/picture.h"
#include "engine/drawing/png.h"

namespace game {

std::string CacheableWebImage::GetCurrentTime() {
  const DateTime now = DateTime::UtcNow();
  return Format("{0:D4}_{1:D2}_{2:D2}__{3:D2}_{4:D2}_{5:D2}",
                {now.Year(), now.Month(), now.Day(), now.Hour(), now.Minute(), now.Second()});
}

std::string CacheableWebImage::GetBytes() const {
  return _data ? EncodePng(*_data) : "";
}

bool CacheableWebImage::Load(const std::string& bytes) {
  _data = ImageDownload::Decode(bytes);
  LastModified = GetCurrentTime();
  return _data != nullptr;
}

std::int64_t CacheableWebImage::SizeInBytes() const {
  constexpr std::int64_t STRIDE = 4;  // of every picture in memory
  return _data ? STRIDE * _data->width * _data->height : 0;
}

void WebImageCache::SetTextureForURL(const std::string& url, WebTexture texture) {
  Report(LogKind::Info, "Setting picture for URL " + url);
  SetResourceForKey(url, std::make_shared<CacheableWebImage>(std::move(texture), CacheableWebImage::GetCurrentTime()));
}

}  // namespace game
