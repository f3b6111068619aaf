// ImageDownload makes sprites of pictures that come from a file or from the web, and keeps them as long as the program
// runs. They are outside input: one of too many bytes or pixels is no picture.
#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"

namespace engine {
struct Picture;
class Sprite;
}  // namespace engine

namespace game {

using WebTexture = std::shared_ptr<const Picture>;

class ImageDownload {
 public:
  enum class SpriteRequestResultType : std::int32_t { unknown = 0, success = 1, error = 2 };
  struct SpriteRequestResponse {
    SpriteRequestResultType result = SpriteRequestResultType::unknown;
    std::shared_ptr<Sprite> sprite;
  };

  static constexpr std::size_t LARGEST_FILE = std::size_t{8} << 20;
  static constexpr int LONGEST_SIDE = 4096;

  static Sprite* LoadSpriteFromPath(const std::string& file_path);
  // LoadSpriteFromURL takes a path below the content server's resources. A picture that has failed is not asked for
  // again.
  static Task<Sprite*> LoadSpriteFromURL(std::string url_path);

  // LoadSprite, LoadTexture and Decode keep nothing.
  static Task<SpriteRequestResponse> LoadSprite(std::string url);
  static Task<WebTexture> LoadTexture(std::string url);
  static WebTexture Decode(std::string_view bytes);

 private:
  static std::map<std::string, std::shared_ptr<Sprite>>& image_pool();
};

}  // namespace game
