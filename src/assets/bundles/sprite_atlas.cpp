/*
 * Builds an atlas from a list file or, where there is none, from a single picture, and finds its
 * sprites by name.
 */
#include "assets/bundles/sprite_atlas.h"

#include "engine/base/data.h"
#include "engine/base/error.h"
#include "engine/base/log.h"
#include "engine/content/content.h"

namespace game {

std::shared_ptr<SpriteAtlas> SpriteAtlas::Load(const std::string& path) {
  const std::string file = FindContent("atlases", path);
  // The single picture keeps its whole path as the name, while an atlas with a file takes the last
  // part: "ui/shop" becomes "shop".
  if (!HasContent(file)) return Sprite::Find(path) ? std::make_shared<SpriteAtlas>(path, std::vector{path}) : nullptr;
  try {
    std::vector<std::string> pictures;
    const Data list = Data::Load(file);
    for (const Data& picture : list.Items()) pictures.push_back(picture.Text());
    return std::make_shared<SpriteAtlas>(path.substr(path.rfind('/') + 1), pictures);
  } catch (const Error& error) {
    ReportOnce(LogKind::Error, "Atlas " + path + " is broken: " + error.what(), file);
    return nullptr;
  }
}

// Pictures that aren't found are left out without a report, so an atlas may hold fewer sprites
// than its list.
SpriteAtlas::SpriteAtlas(std::string name, const std::vector<std::string>& pictures) : name(std::move(name)) {
  for (const std::string& picture : pictures)
    if (Sprite* sprite = Sprite::Find(picture)) {
      sprite->Drawn(sprite->Size());
      sprites.emplace_back(sprite);
    }
}

Sprite* SpriteAtlas::GetSprite(std::string_view name) const {
  for (const Ref<Sprite>& sprite : sprites)
    if (sprite && sprite->Name() == name) return sprite.Get();
  return nullptr;
}

}  // namespace game
