/*
 * Turns encoded pictures from disk or the web into sprites and shares them through one pool, keyed
 * by path. LoadSpriteFromURL builds on LoadSprite, which builds on LoadTexture, and both sources
 * end in Decode, which refuses oversized pictures. Failure travels up as a null pointer.
 */
#include "assets/web/image_download.h"

#include <algorithm>

#include "assets/files/file_download.h"
#include "common/settings.h"
#include "engine/device/files.h"
#include "engine/drawing/png.h"
#include "engine/drawing/sprite.h"
#include "engine/online/http.h"

namespace game {

std::map<std::string, std::shared_ptr<Sprite>>& ImageDownload::image_pool() {
  static auto& pool = *new std::map<std::string, std::shared_ptr<Sprite>>;  // outlives the drawing device
  return pool;
}

Sprite* ImageDownload::LoadSpriteFromPath(const std::string& file_path) {
  // Only successes enter the pool on this way, so a file that failed is tried again at the next
  // call.
  if (image_pool().contains(file_path)) return image_pool().at(file_path).get();
  const WebTexture texture = Decode(ReadFile(file_path, LARGEST_FILE).value_or(""));
  if (!texture) return nullptr;
  return (image_pool()[file_path] = Sprite::Make(file_path, *texture)).get();
}

Task<Sprite*> ImageDownload::LoadSpriteFromURL(std::string url_path) {
  if (image_pool().contains(url_path)) co_return image_pool().at(url_path).get();
  const std::string url = Settings::HTTP_RESOURCES_ROOT + url_path;
  const SpriteRequestResponse response = co_await LoadSprite(url);
  // The entry is looked up after the wait, since the pool may have changed meanwhile. A failure
  // leaves a null entry, which the check above then finds; a request already under way can still
  // fill it.
  std::shared_ptr<Sprite>& kept = image_pool()[url_path];
  if (!kept) kept = response.sprite;  // another request may have come first, and its sprite is being shown
  co_return kept.get();
}

Task<ImageDownload::SpriteRequestResponse> ImageDownload::LoadSprite(std::string url) {
  const WebTexture texture = co_await LoadTexture(url);
  SpriteRequestResponse response;
  response.result = texture ? SpriteRequestResultType::success : SpriteRequestResultType::error;
  if (texture) response.sprite = Sprite::Make(url, *texture);
  co_return response;
}

Task<WebTexture> ImageDownload::LoadTexture(std::string url) {
  // Any other scheme, or a bare path, ends here without a request.
  if (!url.starts_with("https://") && !url.starts_with("http://")) co_return nullptr;
  HttpRequest request;
  request.url = url;
  const auto call = co_await FileDownload::Send(std::move(request), LARGEST_FILE);
  co_return call->IsError() || !call->response.IsSuccess() ? nullptr : Decode(call->response.body);
}

WebTexture ImageDownload::Decode(std::string_view bytes) {
  const auto [width, height] = EncodedPictureSize(bytes);
  // The size is checked before decoding, so a small file that claims a huge picture costs no
  // memory for its pixels. 4096 by 4096 passes, 4097 by 1 doesn't.
  if (std::max(width, height) > LONGEST_SIDE) return nullptr;
  auto picture = Picture::Decode(bytes);
  return picture ? std::make_shared<const Picture>(std::move(*picture)) : nullptr;
}

}  // namespace game
