/*
 * Plays sound files written on the spot into a scratch folder and checks both the clock of the
 * sources and what can be heard. Source time moves with Scenes::Step, while Speakers::Record gives
 * the sound as 16-bit samples, left and right in turn, after StartRecording. The Ogg files are
 * silent in their first half and loud in the second, so loudness alone tells which part is
 * playing.
 */
#include "engine/device/audio.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <string>
#include <vector>

#include "engine/base/log.h"
#include "engine/device/files.h"
#include "engine/device/speakers.h"
#include "engine/scene/scene.h"
#include "testing/scratch_folder.h"
#include "testing/vorbis_file.h"

namespace engine {
namespace {

// The literal comes with its length because it has zero bytes inside, at which a C string would
// end. The data size follows with its lowest byte first: 4000 frames of two bytes are 8000,
// written as 64, 31, 0, 0.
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
  ~AudioTest() override {
    TurnOffSpeakers();
    GameFolders() = folders;
  }

  // Half a second of silence, and half a second of a loud tone.
  void WriteTone(const std::string& name, const std::map<std::string, std::string>& comments = {}) {
    std::vector<float> samples(AUDIO_RATE);
    for (std::size_t i = samples.size() / 2; i < samples.size(); ++i) samples[i] = 0.7f * std::sin(float(i) * 0.06f);
    EXPECT_FALSE(WriteFile(folder / ("sounds/" + name + ".ogg"), VorbisFile(samples, AUDIO_RATE, comments)));
  }
  AudioSource& Play(const std::string& clip) {
    auto& source = SceneObject::Create("source").Add<AudioSource>();
    source.SetClipPath(clip);
    source.loops = true;
    source.Play();
    return source;
  }
  // Widened to int before abs, since 32768 doesn't fit into 16 bits. The samples must not be
  // empty.
  static int Loudest(const std::vector<std::int16_t>& samples) {
    return std::abs(*std::ranges::max_element(samples, {}, [](int sample) { return std::abs(sample); }));
  }

  // Copied before the constructor's body points content at the scratch folder, so that the
  // destructor can put it back.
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
  // 0.2 of the 0.3 seconds pass as the delay, so the clip is 0.1 in. The pause adds nothing, and
  // 0.45 more makes 0.55, past the end at 0.5.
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

TEST_F(AudioTest, SoundsLastUntilTheirLastSample) {
  std::string click = Wav(4000);
  // The last ten samples become 0x6000, which is 24576. At AUDIO_RATE they fill about 55 frames,
  // so the last 50 values, 25 frames, lie within them.
  for (std::size_t i = click.size() - 20; i < click.size(); i += 2) click.replace(i, 2, "\0\x60", 2);
  const AudioFrames frames = DecodeWav(click);
  ASSERT_EQ(frames.size(), std::size_t(AUDIO_RATE));  // left and right for half a second
  EXPECT_GT(Loudest({frames.end() - 50, frames.end()}), 20000);
}

// The file has 44100 samples. 22050 + 11025 ends the tune at 0.75 seconds and repeats tone alone,
// so its 0.5 seconds of silence are heard once. 22050 + 44100 lies beyond the end, so the whole
// file repeats: 3 * 0.5 = 1.5.
TEST_F(AudioTest, MusicRepeatsThePartThatItsFileNames) {
  struct {
    std::map<std::string, std::string> comments;
    float length;
    float silence;  // within three seconds
  } const cases[] = {
      {{}, 1, 1.5f},
      {{{"LOOPSTART", "22050"}, {"LOOPLENGTH", "11025"}}, 0.75f, 0.5f},
      {{{"LOOPSTART", "22050"}, {"LOOPLENGTH", "44100"}}, 1, 1.5f},  // there is no such part
      {{{"LOOPSTART", "-1"}, {"LOOPLENGTH", "much"}}, 1, 1.5f},
  };
  Speakers::StartRecording();
  for (const auto& each : cases) {
    const std::string name = "tune" + std::to_string(&each - cases);
    WriteTone(name, each.comments);
    AudioSource& source = Play(name);
    EXPECT_NEAR(source.Clip()->Length(), each.length, 1e-3);
    float silence = 0;
    for (int part = 0; part < 300; ++part) silence += Loudest(Speakers::Record(0.01f)) < 8000 ? 0.01f : 0;
    EXPECT_NEAR(silence, each.silence, 0.05f) << name;
    source.Stop();
    Speakers::Record(0.1f);
  }
}

TEST_F(AudioTest, ManySoundsAtOnceAreTurnedDownAndNotCutOff) {
  WriteTone("tone", {{"LOOPSTART", "22050"}, {"LOOPLENGTH", "22050"}});
  Speakers::StartRecording();
  for (int i = 0; i < 5; ++i) Play("tone");
  const std::vector<std::int16_t> heard = Speakers::Record(1.5f);
  const int loudest = Loudest(heard);
  EXPECT_GT(loudest, 28000);
  EXPECT_LT(loudest, 30000);
  int flat = 0;
  // Compares the left side with itself: loud neighbours of equal value are the sign of a wave cut
  // flat at the limit.
  for (std::size_t i = 2; i < heard.size(); i += 2) flat += std::abs(heard[i]) > 28000 && heard[i] == heard[i - 2];
  EXPECT_LT(flat, 200) << "thousands of its samples would lie at the limit";
}

TEST_F(AudioTest, NothingIsHeardWhileThePlayerIsAway) {
  WriteTone("tone", {{"LOOPSTART", "22050"}, {"LOOPLENGTH", "22050"}});
  Speakers::StartRecording();
  const AudioSource& source = Play("tone");
  scenes.Step(0.6f);
  EXPECT_GT(Loudest(Speakers::Record(0.6f)), 10000);
  Speakers::SetAway(true);
  for (int i = 0; i < 2; ++i) Speakers::Record(0.05f);  // it fades
  // This step must not move the source on while the player is away: its time stays at 0.6.
  scenes.Step(0.1f);
  EXPECT_EQ(Loudest(Speakers::Record(1)), 0);
  EXPECT_NEAR(source.Time(), 0.6f, 1e-3);
  Speakers::SetAway(false);
  EXPECT_GT(Loudest(Speakers::Record(0.1f)), 10000);
}

}  // namespace
}  // namespace engine
