#include "engine/drawing/sprite.h"

#include <algorithm>
#include <atomic>
#include <charconv>
#include <cmath>
#include <filesystem>
#include <map>

#include "engine/base/log.h"
#include "engine/base/task.h"
#include "engine/content/content.h"
#include "engine/device/files.h"
#include "engine/drawing/redrawing.h"
#include "engine/drawing/still_picture.h"
#include "engine/drawing/texture.h"

namespace engine {
namespace {

constexpr std::size_t LARGEST_FILE = 64 << 20;
constexpr int LONGEST_DRAWING = 4096;
constexpr float SCREENFUL = 1e6f;  // pixels of the reference screen
constexpr std::size_t MOST_INTRICATE_DRAWINGS = 3;
constexpr std::size_t MOST_RESTING_BYTES = 48 << 20;

int frame = 1;
float screen_scale = 1;

// An intricate picture takes a good part of a frame to draw, or several. So does a plain one that is shown very large.
bool IsIntricate(const std::string* svg, Vec2 size, float scale) {
  // A scale below 1 counts as 1: an SVG of 400 x 300 measures 120,000 pixels and is intricate even
  // when shown at half size.
  const Vec2 pixels = size * std::max(scale, 1.0f);
  return svg && (svg->size() >= 8000 || pixels.x * pixels.y >= 100'000);
}

// RootAttribute gives the value of an attribute on an SVG text's root element; it is empty if there is none.
std::string_view RootAttribute(std::string_view svg, std::string_view name) {
  const std::size_t begin = svg.find("<svg");
  if (begin == svg.npos) return {};
  const std::string_view root = svg.substr(begin, svg.find('>', begin) - begin);
  // The space in front keeps "width" from being found inside "stroke-width".
  const std::string key = " " + std::string(name) + "=\"";
  const std::size_t at = root.find(key);
  if (at == root.npos) return {};
  const std::string_view value = root.substr(at + key.size());
  return value.substr(0, value.find('"'));
}

// Numbers reads up to four numbers; those that the text lacks are 0.
std::array<float, 4> Numbers(std::string_view text) {
  std::array<float, 4> numbers{};
  const char *at = text.data(), *const end = at + text.size();
  for (float& number : numbers) {
    while (at < end && (*at == ' ' || *at == ',')) ++at;
    // Reading stops at the first thing that is no number: "100px 50" gives 100, 0, 0, 0.
    const auto [rest, error] = std::from_chars(at, end, number);
    if (error != std::errc()) break;
    at = rest;
  }
  return numbers;
}

// A picture of 4 x 4 becomes 6 x 6, with its first pixel at 1, 1.
Picture WithClearEdge(const Picture& picture) {
  Picture framed(picture.width + 2, picture.height + 2);
  for (int y = 0; y < picture.height; ++y)
    std::copy_n(&picture.pixels[std::size_t(y) * std::size_t(picture.width)], picture.width, &framed.At(1, y + 1));
  return framed;
}

// If the drawing fails, the result is a clear picture of the same outer size, so callers need not
// handle failure.
Picture DrawWithClearEdge(const std::string& svg, int width, int height) {
  return Picture::DrawSvg(svg, width, height, 1).value_or(Picture(width + 2, height + 2));
}

// The picture and its part both have their clear edge.
Picture Part(const Picture& picture, Rect part) {
  // The part is measured from the bottom in 0..1, rows from the top. Of a 100 x 50 picture, the
  // part at 0.5, 0 with size 0.5 x 0.5 begins at column 50, row 25, and is 50 x 25. Sides are at
  // least one pixel, and the new edge stays clear rather than showing neighbouring pixels.
  const int whole_width = picture.width - 2, whole_height = picture.height - 2;
  const int left = int(std::lround(part.x * float(whole_width)));
  const int top = int(std::lround((1 - part.Top()) * float(whole_height)));
  const int width = std::clamp(int(std::lround(part.width * float(whole_width))), 1, whole_width - left);
  const int height = std::clamp(int(std::lround(part.height * float(whole_height))), 1, whole_height - top);
  Picture result(width + 2, height + 2);
  for (int y = 1; y <= height; ++y) std::copy_n(&picture.At(left + 1, top + y), width, &result.At(1, y));
  return result;
}

Picture Checkered() {
  Picture picture(64, 64);
  for (int y = 0; y < 64; ++y)
    for (int x = 0; x < 64; ++x) picture.At(x, y) = (x / 16 + y / 16) % 2 ? 0xffff40c0 : 0xff402040;
  return picture;
}

}  // namespace

// One rendering of a sprite at one width, with the frame in which it was last shown. While a
// worker prepares another size, the drawing it was started from holds the successor.
struct Sprite::Drawing {
  Drawing(Picture picture, int width) : texture(std::move(picture)), width(width), last_used(frame) {}

  // Successor is the same drawing at another size, on its way on a worker.
  struct Successor {
    Picture picture;
    // Set by the worker after the picture is complete. The picture may be read only once this is
    // true.
    std::atomic<bool> is_done = false;
  };

  void BeginSuccessor(std::shared_ptr<const std::string> svg, int new_width, int new_height) {
    successor = std::make_shared<Successor>();
    // The worker shares ownership of the successor and the text, so it can finish even if the
    // drawing or the sprite is gone by then.
    RunOnWorker([next = successor, svg = std::move(svg), new_width, new_height] {
      next->picture = DrawWithClearEdge(*svg, new_width, new_height);
      next->is_done = true;
    });
    successor_width = new_width;
  }

  // Zooming leaves a drawing behind at every stop, and these are large: the one unused for longest makes room.
  static void TakeInSuccessors(std::vector<std::unique_ptr<Drawing>>& all) {
    // Takes in at most one finished successor a call. Clearing the pointer lets the sprite begin
    // another.
    const auto is_due = [](const auto& one) { return one->successor && one->successor->is_done; };
    const auto due = std::ranges::find_if(all, is_due);
    if (due == all.end()) return;
    const auto next = std::exchange((*due)->successor, nullptr);
    // The push may move the vector's elements, so `due` is not to be used after it.
    all.push_back(std::make_unique<Drawing>(std::move(next->picture), (*due)->successor_width));
    const auto oldest = std::ranges::min_element(all, {}, &Drawing::last_used);
    // A drawing used in this frame or the last one stays even above the limit, as its texture may
    // still be referred to. The newcomer counts as used now and so cannot be the one to go.
    if (all.size() > MOST_INTRICATE_DRAWINGS && (*oldest)->last_used < frame - 1) all.erase(oldest);
  }

  std::size_t Bytes() const { return texture.Pixels().pixels.size() * sizeof(std::uint32_t); }

  Texture texture;
  int width;  // of the picture, without its clear edge
  int last_used;
  std::shared_ptr<Successor> successor;
  int successor_width = 0;
};

// SpriteStore has the sprites that came from files, found or missing. They stay for as long as the program runs.
class SpriteStore {
 public:
  static SpriteStore& Get() {
    static SpriteStore store;
    return store;
  }

  // A missing picture is stored as null, so asking again does not search the files again.
  // ForgetAbsent removes such entries.
  Sprite* Find(std::string_view path) {
    if (auto known = sprites_.find(path); known != sprites_.end()) return known->second.get();
    std::unique_ptr<Sprite> sprite(new Sprite);
    if (!Read(std::string(path), *sprite)) sprite = nullptr;
    return sprites_.emplace(path, std::move(sprite)).first->second.get();
  }

  Sprite* FindStandIn(std::string_view path) const {
    const auto known = stand_ins_.find(path);
    return known == stand_ins_.end() ? nullptr : known->second.get();
  }

  // A stand-in has the name of the picture that is wanted, which may still come.
  Sprite& StandIn(std::string_view path, Picture picture) {
    auto sprite = Sprite::Make(std::string(path), std::move(picture));
    // Without a slash find_last_of gives npos, and npos + 1 is 0, so the whole path is the name.
    sprite->name_ = path.substr(path.find_last_of('/') + 1);
    sprite->broken_ = true;
    return *stand_ins_.emplace(path, std::move(sprite)).first->second;
  }

  // ForgetOldDrawings keeps what was on show lately, so that the player need not wait for it on coming back. The
  // drawings unused for longest go when all of these take too much memory.
  void ForgetOldDrawings() {
    std::vector<std::pair<const Sprite::Drawing*, Sprite*>> resting;
    for (const auto& [path, sprite] : sprites_) {
      if (!sprite) continue;
      for (const auto& drawing : sprite->drawings_)
        if (drawing->last_used < frame - 1) resting.emplace_back(drawing.get(), sprite.get());
    }
    // Sorted from the latest used to the oldest, so the sum passes the limit at the older ones.
    // With three of 20 MB each, the sums are 20, 40 and 60, and only the third goes.
    std::ranges::sort(resting, std::greater(), [](const auto& one) { return one.first->last_used; });
    std::size_t bytes = 0;
    for (const auto& [drawing, sprite] : resting) {
      bytes += drawing->Bytes();
      if (bytes <= MOST_RESTING_BYTES) continue;
      std::erase_if(sprite->drawings_, [old = drawing](const auto& one) { return one.get() == old; });
    }
  }

  // This destroys the sprites in both maps, so references from Load or Find end here.
  void SetFolder(std::string folder) {
    folder_ = std::move(folder);
    sprites_.clear();
    stand_ins_.clear();
  }
  std::string Folder() const { return folder_.empty() ? (GameFolders().content / "art").string() : folder_.string(); }

  // Whoever shows a stand-in shows its picture from now on.
  void ForgetAbsent() {
    std::erase_if(sprites_, [](const auto& sprite) { return !sprite.second; });
    for (auto known = stand_ins_.begin(); known != stand_ins_.end();) {
      const bool is_found = Read(known->first, *known->second);
      if (is_found) sprites_[known->first] = std::move(known->second);
      known = is_found ? stand_ins_.erase(known) : std::next(known);
    }
  }

  void ForgetFrom(const std::string& package, bool destroys) {
    for (auto known = sprites_.begin(); known != sprites_.end();) {
      const bool comes_from_it = known->second && known->second->file_.starts_with(package);
      // Sprites that may still be shown are set aside rather than destroyed: their addresses stay
      // good, while their paths can be looked up afresh.
      if (comes_from_it && !destroys) forgotten_.push_back(std::move(known->second));
      known = comes_from_it ? sprites_.erase(known) : std::next(known);
    }
  }

 private:
  std::string FindFile(const std::string& path, const char* extension) const {
    if (folder_.empty()) return FindContent("art", path, extension);
    const auto file = Below(folder_, path + extension);
    return file ? file->string() : std::string();
  }

  // `Read` answers false when there is no such file.
  bool Read(const std::string& path, Sprite& sprite) const {
    // The order decides when several files share a path: an SVG wins over a PNG, a PNG over a JPG.
    // If none exists, the sprite is left untouched.
    for (const char* extension : {".svg", ".png", ".jpg"}) {
      const std::string file = FindFile(path, extension);
      if (!HasContent(file)) continue;
      sprite.path_ = path;
      sprite.file_ = file;
      sprite.name_ = path.substr(path.find_last_of('/') + 1);
      // A file that cannot be read is passed on as empty bytes, and the answer is still true,
      // since the file exists.
      Decode(sprite, ReadContent(file, LARGEST_FILE).value_or(""));
      return true;
    }
    return false;
  }

  static void Decode(Sprite& sprite, std::string bytes) {
    sprite.picture_ = nullptr;
    sprite.drawings_.clear();
    if (sprite.file_.ends_with(".svg")) {
      ReadSvg(sprite, std::move(bytes));
    } else if (auto picture = Picture::Decode(bytes)) {
      sprite.size_ = {float(picture->width), float(picture->height)};
      sprite.picture_ = std::make_shared<Picture>(*std::move(picture));
    }
    sprite.broken_ = !sprite.svg_ && !sprite.picture_;
    if (!sprite.broken_) return;
    ReportOnce(LogKind::Error, "Picture " + sprite.file_ + " is broken or too large");
    // A broken file still gets a picture and a size above zero, so that Drawn can divide by the
    // size and has something to draw.
    sprite.picture_ = std::make_shared<Picture>(Checkered());
    sprite.size_ = {64, 64};
  }

  // Sets svg_ only if the text is sound; Decode takes a missing svg_ as the sign of a broken file.
  static void ReadSvg(Sprite& sprite, std::string text) {
    const auto box = Numbers(RootAttribute(text, "viewBox"));
    sprite.size_ = {Numbers(RootAttribute(text, "width"))[0], Numbers(RootAttribute(text, "height"))[0]};
    // Without a usable width and height, the last two numbers of the viewBox count: "0 0 64 32"
    // gives 64 x 32.
    if (sprite.size_.x <= 0 || sprite.size_.y <= 0) sprite.size_ = {box[2], box[3]};
    // The search for the closing tag catches a text that was cut short.
    const bool is_sound = sprite.size_.x > 0 && sprite.size_.y > 0 && sprite.size_.x <= LONGEST_DRAWING &&
                          sprite.size_.y <= LONGEST_DRAWING && text.find("</svg>") != text.npos;
    if (!is_sound) return;
    const auto border = Numbers(RootAttribute(text, "data-border"));
    sprite.border_ = {border[0], border[1], border[2], border[3]};
    if (const auto pivot = RootAttribute(text, "data-pivot"); !pivot.empty())
      sprite.pivot_ = {Numbers(pivot)[0], Numbers(pivot)[1]};
    sprite.svg_ = std::make_shared<std::string>(std::move(text));
  }

  std::filesystem::path folder_;
  std::map<std::string, std::unique_ptr<Sprite>, std::less<>> sprites_;
  std::vector<std::unique_ptr<Sprite>> forgotten_;  // of closed packages, still shown
  std::map<std::string, std::unique_ptr<Sprite>, std::less<>> stand_ins_;
};

Sprite::Sprite() = default;
Sprite::~Sprite() = default;

Sprite* Sprite::Find(std::string_view path) {
  return SpriteStore::Get().Find(path);
}

Sprite& Sprite::Load(std::string_view path) {
  SpriteStore& store = SpriteStore::Get();
  if (Sprite* found = store.Find(path)) return *found;
  if (Sprite* known = store.FindStandIn(path)) return *known;
  const bool will_come = request_absent_picture && request_absent_picture(std::string(path));
  // The first Find left a null entry for this path, so this one can succeed only if the request
  // led to ForgetAbsent or SetFolder, which remove it.
  if (Sprite* came = store.Find(path)) return *came;
  if (will_come) return store.StandIn(path, Picture(64, 64));  // clear
  ReportOnce(LogKind::Error, "Picture " + std::string(path) + " is not in " + store.Folder());
  return store.StandIn(path, Checkered());
}

std::unique_ptr<Sprite> Sprite::Make(std::string name, Picture picture) {
  std::unique_ptr<Sprite> sprite(new Sprite);
  sprite->name_ = sprite->path_ = std::move(name);
  // The size must be read before the picture is moved away below.
  sprite->size_ = {float(picture.width), float(picture.height)};
  sprite->picture_ = std::make_shared<Picture>(std::move(picture));
  return sprite;
}

void Sprite::SetFolder(std::string folder) {
  SpriteStore::Get().SetFolder(std::move(folder));
}

void Sprite::ForgetAbsent() {
  SpriteStore::Get().ForgetAbsent();
}

void Sprite::ForgetFrom(const std::string& package, bool destroys) {
  SpriteStore::Get().ForgetFrom(package, destroys);
}

// The cut shares the source's text or pixels but makes its own drawings; border and pivot start at
// their defaults. A part of a part is reckoned back to the whole: the right half of a right half
// begins at 0.5 + 0.5 * 0.5 = 0.75 and is 0.25 wide.
std::unique_ptr<Sprite> Sprite::Cut(std::string name, Rect part) const {
  std::unique_ptr<Sprite> sprite(new Sprite);
  sprite->name_ = sprite->path_ = std::move(name);
  sprite->size_ = {size_.x * part.width, size_.y * part.height};
  sprite->svg_ = svg_;
  sprite->picture_ = picture_;
  sprite->part_ = {part_.x + part.x * part_.width, part_.y + part.y * part_.height, part.width * part_.width,
                   part.height * part_.height};
  sprite->broken_ = broken_;
  return sprite;
}

const Texture& Sprite::Drawn(Vec2 pixels) const {
  // The larger ratio wins, so that the drawing is large enough both ways: 100 x 50 shown at 200 x
  // 50 is drawn at scale 2.
  const float scale = std::max(pixels.x / size_.x, pixels.y / size_.y);
  const int width = std::max(1, int(std::lround(std::min(scale * size_.x, float(LONGEST_DRAWING)))));
  Drawing::TakeInSuccessors(drawings_);
  Drawing* best = nullptr;  // the smallest that is large enough, or else the largest
  for (const auto& drawing : drawings_) {
    if (drawing->width == width) {
      drawing->last_used = frame;
      return drawing->texture;
    }
    const bool is_better = !best || (best->width < width ? drawing->width > best->width
                                                         : drawing->width >= width && drawing->width < best->width);
    if (is_better) best = drawing.get();
  }
  if (takes_still_picture) return Draw(scale);
  // What appears small will soon grow. A picture that fills the screen takes too long for one frame, so it may begin
  // small, and a worker draws the rest.
  const bool may_begin_small = redraws_on_workers && size_.x * size_.y >= SCREENFUL;
  if (!best) return Draw(may_begin_small ? scale : std::max(scale, 0.75f * screen_scale));
  // IsAtRest stands first because it also notes the wish, which must happen each time. A drawing
  // that is far off is replaced without waiting: for width 300, one above 600 or below 200.
  if (IsAtRest(width) || best->width > 2 * width || 3 * best->width < 2 * width) {
    if (!redraws_on_workers || !IsIntricate(svg_.get(), size_, scale) || part_ != Rect{0, 0, 1, 1}) return Draw(scale);
    // The scale is held to the width after its limit, which keeps the proportions: 1000 x 400 at
    // scale 5 gets width 4096 and height 1639, not 2000.
    const int height = std::max(1, int(std::lround(std::min(scale, float(width + 1) / size_.x) * size_.y)));
    // One successor at a time for each sprite; until it is done, the best drawing is shown.
    if (std::ranges::none_of(drawings_, [](const auto& one) { return one->successor != nullptr; }))
      best->BeginSuccessor(svg_, width, height);
  }
  best->last_used = frame;
  return best->texture;
}

// A sprite that is shown at one size for two frames is at rest and deserves a drawing of its own.
bool Sprite::IsAtRest(int width) const {
  Wish* oldest = &wishes_[0];
  for (Wish& wish : wishes_) {
    if (wish.width == width && wish.frame >= frame - 1) {
      // Width 120 asked for in frames 7 and 8 gives false, then true. A second request within one
      // frame does not count as lasting.
      const bool lasts = wish.frame == frame - 1;
      wish.frame = frame;
      return lasts;
    }
    if (wish.frame < oldest->frame) oldest = &wish;
  }
  *oldest = {width, frame};
  return false;
}

const Texture& Sprite::Draw(float scale) const {
  // size_ is that of the part, so dividing by the part gives the whole, which is drawn first and
  // cut afterwards. The limit applies to the whole's longer side.
  const Vec2 whole{size_.x / part_.width, size_.y / part_.height};
  scale = std::min(scale, float(LONGEST_DRAWING) / std::max(whole.x, whole.y));
  const int width = std::max(1, int(std::lround(whole.x * scale)));
  const int height = std::max(1, int(std::lround(whole.y * scale)));
  Picture picture = svg_ ? DrawWithClearEdge(*svg_, width, height) : WithClearEdge(picture_->Resized(width, height));
  if (part_ != Rect{0, 0, 1, 1}) picture = Part(picture, part_);
  // Rounded as in Drawn, so that the next request for this size finds the drawing by its width.
  const int wanted = std::max(1, int(std::lround(size_.x * scale)));
  drawings_.push_back(std::make_unique<Drawing>(std::move(picture), wanted));
  // Drawings are held by pointer, so this reference survives growth of the vector and ends when
  // the drawing is erased.
  return drawings_.back()->texture;
}

void Sprite::BeginFrame(float screen_pixels_per_pixel) {
  ++frame;
  screen_scale = screen_pixels_per_pixel;
  if (frame % 64 == 0) SpriteStore::Get().ForgetOldDrawings();
}

}  // namespace engine
