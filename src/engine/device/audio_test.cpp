#include "engine/device/audio.h"

#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "engine/device/files.h"
#include "engine/scene/scene.h"
#include "testing/scratch_folder.h"

namespace engine {
namespace {

std::string Wav(int frames) {
  std::string bytes("RIFF\0\0\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x40\x1f\0\0\x80\x3e\0\0\2\0\x10\0data", 40);
  for (int shift : {0, 8, 16, 24}) bytes += static_cast<char>(frames * 2 >> shift & 255);
  return bytes + std::string(static_cast<std::size_t>(frames) * 2, '\0');
}

class AudioTest : public testing::Test {
 protected:
  AudioTest() {
    GameFolders().content = folder.path;
    EXPECT_FALSE(WriteFile(folder / "sounds/tick.wav", Wav(4000)));  // half a second
    EXPECT_FALSE(WriteFile(folder / "sounds/torn.wav", "RIFF"));
  }
  ~AudioTest() override { GameFolders() = folders; }
  const Folders folders = GameFolders();
  const ScratchFolder folder;
  Scenes scenes;
};

TEST_F(AudioTest, SourcesKeepTheTimeOfTheirClip) {
  AudioClip* tick = AudioClip::Find("tick");
  ASSERT_NE(tick, nullptr);
  EXPECT_EQ(tick->Length(), 0.5f);
  EXPECT_EQ(AudioClip::Find("no such"), nullptr);
  EXPECT_EQ(AudioClip::Find("../sounds/tick"), nullptr);
  int reports = 0;
  auto listening = ListenToLog([&](const LogEvent&) { ++reports; });
  EXPECT_EQ(AudioClip::Find("torn"), nullptr);
  EXPECT_EQ(AudioClip::Find("torn"), nullptr);
  EXPECT_EQ(reports, 1);

  auto& source = SceneObject::Create("source").Add<AudioSource>();
  source.SetClip(tick);
  source.Play(0.2f);
  scenes.SetTimeScale(0);  // sound goes on while the game stands still
  scenes.Step(0.3f);
  EXPECT_NEAR(source.Time(), 0.1f, 1e-5);
  AudioListener::SetPaused(true);
  scenes.Step(5);
  EXPECT_TRUE(source.IsPlaying());
  AudioListener::SetPaused(false);
  scenes.Step(0.45f);
  EXPECT_FALSE(source.IsPlaying());
  source.loops = true;
  source.Play();
  scenes.Step(1.2f);
  EXPECT_NEAR(source.Time(), 0.2f, 1e-5);
  source.SetVolume(1.3f);
  EXPECT_EQ(source.Volume(), 1);
  source.Owner().SetActive(false);
  EXPECT_FALSE(source.IsPlaying());
}

}  // namespace
}  // namespace engine
