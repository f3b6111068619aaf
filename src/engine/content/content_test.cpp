#include "engine/content/content.h"

#include <gtest/gtest.h>

#include "engine/content/layout.h"
#include "engine/device/files.h"
#include "engine/drawing/sprite.h"
#include "testing/harness.h"
#include "testing/scratch_folder.h"

namespace engine {
namespace {

constexpr const char* PICTURE = "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"40\" height=\"20\"></svg>";

struct PackageTest : testing::Test {
  std::unique_ptr<Package> Make(const std::map<std::string, std::string>& contents) {
    EXPECT_FALSE(WriteFile(folder / "package", Package::Pack(contents)));
    return Package::Read(folder / "package");
  }
  Harness game;
  const ScratchFolder folder;
};

TEST_F(PackageTest, IsFoundLikeTheContentFolderWhileItIsOpen) {
  EXPECT_EQ(Sprite::Find("fair/tent"), nullptr);
  EXPECT_FALSE(HasLayout("fair/tent"));
  const auto package = Make({{"art/fair/tent.svg", PICTURE}, {"layouts/fair/tent.json", R"({"sprite": "fair/tent"})"}});
  ASSERT_TRUE(package);
  EXPECT_FALSE(HasLayout("fair/tent"));
  package->Open();
  EXPECT_TRUE(HasLayout("fair/tent"));
  const Ref<Sprite> tent = Sprite::Find("fair/tent");
  ASSERT_TRUE(tent);
  EXPECT_EQ(tent->Size().x, 40);

  package->Close(false);
  EXPECT_TRUE(tent) << "who shows it keeps it";
  EXPECT_EQ(Sprite::Find("fair/tent"), nullptr);
  package->Open();
  const Ref<Sprite> again = Sprite::Find("fair/tent");
  package->Close(true);
  EXPECT_TRUE(again.IsGone());
  EXPECT_FALSE(HasLayout("fair/tent"));
}

TEST_F(PackageTest, NeedsNoPackageForWhatTheBuildMade) {
  const auto packed = std::exchange(GameFolders().packed, folder.path);
  EXPECT_FALSE(WriteFile(folder / "sounds/music/waltz.ogg", "OggS"));
  EXPECT_EQ(ReadContent(FindContent("sounds", "music/waltz", ".ogg")), "OggS");
  GameFolders().packed = packed;
}

TEST_F(PackageTest, ADamagedOneIsNoneAndReachesNothingElse) {
  Make({{"a", "text"}, {"b", std::string(300, 'b')}});
  const std::string sound = *ReadFile(folder / "package");
  for (std::size_t length = 0; length < sound.size(); length += 5) {
    WriteFile(folder / "package", sound.substr(0, length));
    EXPECT_FALSE(Package::Read(folder / "package")) << length;
  }
  for (std::size_t i = 0; i < 40; ++i) {
    std::string damaged = sound;
    damaged[i] = static_cast<char>(damaged[i] ^ 0x95);
    WriteFile(folder / "package", damaged);
    if (const auto package = Package::Read(folder / "package")) package->Get("b", 1000);
  }
  EXPECT_FALSE(Package::Read(folder / "nothing"));
}

}  // namespace
}  // namespace engine
