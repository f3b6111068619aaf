#include <gtest/gtest.h>

#include "assets/files/file_download.h"
#include "assets/web/web_image_cache.h"
#include "engine/base/log.h"
#include "engine/device/files.h"
#include "engine/drawing/png.h"
#include "engine/drawing/sprite.h"
#include "engine/online/network.h"
#include "testing/harness.h"
#include "testing/scratch_folder.h"

namespace game {
namespace {

struct WebImages : testing::Test, Network {
  WebImages() {
    GameFolders().temporary = folder.path;
    stand_in = this;
  }
  ~WebImages() override {
    stand_in = nullptr;
    GameFolders() = kept;
  }

  static WebTexture Pixels(int count) { return std::make_shared<Picture>(count, 1, 0xff204060); }
  std::filesystem::path OnlyFile() const { return std::filesystem::directory_iterator(folder / "avatars")->path(); }

  std::shared_ptr<const Exchange> Send(const HttpRequest& request) override {
    auto exchange = std::make_shared<Exchange>();
    exchange->result.state = HttpState::Finished;
    exchange->result.has_response = true;
    exchange->result.response.status = served.contains(request.url) ? 200 : 404;
    if (served.contains(request.url)) exchange->result.response.body = served.at(request.url);
    exchange->has_ended = true;
    return exchange;
  }
  std::shared_ptr<Socket> Connect(const std::string&) override { return nullptr; }

  Sprite* Download(const std::string& path) {
    auto loading = ImageDownload::LoadSpriteFromURL("https://pictures.test/" + path);
    EXPECT_TRUE(game.StepUntil([&] { return http.Pump(), loading.IsDone(); }));
    return loading.Take();
  }

  Http http;
  const Subscription way_out{[before = std::exchange(FileDownload::http, &http)] { FileDownload::http = before; }};
  const ScratchFolder folder;
  const Folders kept = GameFolders();
  std::map<std::string, std::string> served;
  Subscription quiet = ListenToLog([](const LogEvent&) {});
  Harness game;  // last: its tasks end before what they use
};

TEST_F(WebImages, AreDownloadedOnceAndRefusedWhenTheyAreNoneOrHuge) {
  constexpr std::size_t BEFORE_HEADER = 8, BEHIND_HEADER = 33;
  const auto with_text = [](std::string png, std::size_t at) {
    return png.insert(at, std::string_view("\0\0\0\x02tEXta\0\xf0\x24\x1f\x26", 14));
  };
  const std::string huge = EncodePng(*Pixels(ImageDownload::LONGEST_SIDE + 1));
  served = {{"https://pictures.test/good", with_text(EncodePng(*Pixels(7)), BEHIND_HEADER)},
            {"https://pictures.test/page", "<html>"},
            {"https://pictures.test/huge", huge},
            {"https://pictures.test/disguised", with_text(huge, BEFORE_HEADER)}};
  Sprite* const good = Download("good");
  ASSERT_TRUE(good);
  EXPECT_EQ(good->Size().x, 7);
  for (const char* path : {"page", "huge", "disguised", "absent"}) EXPECT_FALSE(Download(path)) << path;

  served = {{"https://pictures.test/absent", EncodePng(*Pixels(7))}};
  EXPECT_EQ(Download("good"), good);
  EXPECT_FALSE(Download("absent")) << "a failure is remembered";
}

TEST_F(WebImages, MayBeOnTheirWayWhenTheGameEnds) {
  ImageDownload::LoadSpriteFromURL("https://pictures.test/slow").Forget();
  game.Step();
}

TEST_F(WebImages, HaveTheSizeThatTheDecoderFinds) {
  const std::string frame("\xff\xc0\0\x0b\x08\x12\x34\x56\x78\x01\x01\x11\0", 13);
  const std::pair<std::string, std::int64_t> jpegs[] = {
      {"\xff\xd8" + frame, 0x5678},
      {"\xff\xd8\xff\xff" + frame, 0x5678},
      {std::string("\xff\xd8\xff\xe0\0\x04--", 8) + frame, 0x5678},
      {std::string("\xff\xd8\xff\xe0\0\0", 6) + frame, 0},
      {"\xff\xd8" + std::string("junk") + frame, 0},
  };
  for (const auto& [bytes, width] : jpegs) EXPECT_EQ(EncodedPictureSize(bytes).first, width);
}

TEST_F(WebImages, FromAFileAreFoundOnceItIsThere) {
  EXPECT_FALSE(ImageDownload::LoadSpriteFromPath(folder / "offer.png"));
  WriteFile(folder / "offer.png", EncodePng(*Pixels(3)));
  EXPECT_TRUE(ImageDownload::LoadSpriteFromPath(folder / "offer.png"));
}

TEST_F(WebImages, LeaveAFullCacheInTheOrderOfTheirLastUse) {
  CacheStorageRAM<CacheableWebImage> storage;
  WebImageCache cache(100, storage);
  for (const char* url : {"a", "b", "b"}) cache.SetTextureForURL(url, Pixels(10));
  EXPECT_TRUE(cache.TextureResourceForURL("a"));
  cache.SetTextureForURL("c", Pixels(10));
  EXPECT_TRUE(storage.Contains("a"));
  EXPECT_FALSE(storage.Contains("b"));
  EXPECT_EQ(cache.EstimatedMemorySize(), 80);

  cache.SetTextureForURL("a", Pixels(50));
  EXPECT_TRUE(storage.Contains("a")) << "larger than the whole cache";
  EXPECT_EQ(cache.EstimatedMemorySize(), 200);
}

TEST_F(WebImages, OutliveTheirMemoryInFilesUntilThoseExpireOrBreak) {
  CacheStorageHybrid<CacheableWebImage> storage("avatars", 3600);
  WebImageCache cache(100, storage);
  const auto store = [&] {
    cache.SetTextureForURL("../../outside", Pixels(10));
    storage.TrimRAM();
  };
  store();
  EXPECT_EQ(cache.TextureResourceForURL("../../outside")->texture()->pixels, Pixels(10)->pixels);

  for (const int hours : {-2, 48}) {  // the clock was ahead when the second one was written
    store();
    std::filesystem::last_write_time(OnlyFile(),
                                     std::filesystem::last_write_time(OnlyFile()) + std::chrono::hours(hours));
    EXPECT_FALSE(cache.TextureResourceForURL("../../outside")) << hours;
    EXPECT_TRUE(std::filesystem::is_empty(folder / "avatars"));
  }

  storage.Clear();
  store();
  EXPECT_EQ(cache.EstimatedMemorySize(), 40);
  WriteFile(OnlyFile(), "half a picture");
  EXPECT_FALSE(cache.TextureResourceForURL("../../outside"));
  EXPECT_FALSE(storage.Contains("../../outside"));
}

}  // namespace
}  // namespace game
