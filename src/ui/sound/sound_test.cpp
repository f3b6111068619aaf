/*
 * Tests sounds and music against small files written to a scratch folder, with time moved by hand.
 * The fixture points the game's folders there, turns both switches on and sets the clock to zero;
 * its destructor undoes this, because Sound keeps its state in statics that outlast a test. Run
 * then steps the scene and Sound together, and the tests look at the list of active sounds, the
 * volumes and the recorded output.
 */
#include "ui/sound/sound.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>

#include "assets/assets.h"
#include "engine/base/error.h"
#include "engine/canvas/button.h"
#include "engine/device/files.h"
#include "engine/device/speakers.h"
#include "engine/input/clicks.h"
#include "testing/harness.h"
#include "testing/scratch_folder.h"
#include "ui/register_ui.h"
#include "ui/sound/background_music.h"

namespace game {
namespace {

std::string Wav(int samples) {
  // The length is given because the text holds zero bytes, at which a plain C string would end.
  std::string wav("RIFF\0\0\0\0WAVEfmt \20\0\0\0\1\0\1\0\x40\x1f\0\0\x80\x3e\0\0\2\0\20\0data", 40);
  const auto length = std::uint32_t(samples * 2);
  // Each sample takes two bytes, and none is zero, so a playing clip can be told from silence.
  wav.append(reinterpret_cast<const char*>(&length), 4).append(length, '\x20');
  // RIFF counts the bytes after its first eight: 4000 samples make 8000 bytes, the file has 8044,
  // and 8036 is written.
  const auto all = std::uint32_t(wav.size() - 8);
  return wav.replace(4, 4, reinterpret_cast<const char*>(&all), 4);
}

struct Sounds : testing::Test {
  Sounds() {
    RegisterUI();
    EXPECT_FALSE(WriteFile(folder / "sounds/tick.wav", Wav(4000)));  // half a second
    EXPECT_FALSE(WriteFile(folder / "layouts/sound/temp_audio.json", R"({"audio_source": {"plays": false}})"));
    for (const char* track : {"day", "night"})
      EXPECT_FALSE(WriteFile(folder / ("layouts/sound/" + std::string(track) + ".json"),
                             R"({"audio_source": {"clip": "tick", "volume": 0.8, "plays": false}})"));
    GameFolders().content = GameFolders().packed = folder.path;
    Sound::ApplySettings(true, true);
    // The clock may still stand where an earlier test left it.
    Sound::Tick(0);
    clip = AudioClip::Find("tick");
  }
  ~Sounds() override {
    Sound::StopAll();
    Sound::ApplySettings(false, false);
    GameFolders() = kept;
  }
  void Run(float seconds) {
    // The scene steps first, so a sound that a component starts in its update is in the list
    // before the tick. The last frame may go a little past the end.
    for (float end = time + seconds; time < end;) {
      game.Step();
      Sound::Tick(time += Harness::FRAME);
    }
  }

  Harness game;
  const ScratchFolder folder;
  // Members are set up before the constructor's body runs, so this copy still has the folders from
  // before.
  const Folders kept = GameFolders();
  AudioClip* clip = nullptr;
  float time = 0;
};

TEST_F(Sounds, DropTheThirdStartOfAClipWithinAMoment) {
  for (int i = 0; i < 3; ++i) Sound::PlayOnceAt(*clip, {});
  EXPECT_EQ(Sound::active_sounds.size(), 2u);
  // This is longer than the 0.15 seconds in which starts are counted, but shorter than the clip,
  // so the first two still play when the third joins them.
  Run(0.2f);
  Sound::PlayOnceAt(*clip, {});
  EXPECT_EQ(Sound::active_sounds.size(), 3u);
  Run(0.6f);
  EXPECT_EQ(Sound::active_sounds.size(), 0u);
  // Stopped sounds give their objects back, which can be used again.
  EXPECT_GE(Assets::CountFreeInPool("sound/temp_audio"), 3);
}

TEST_F(Sounds, PlayOnceForAnObjectThatIsSeen) {
  auto& object = SceneObject::Create("effect");
  object.Add<PlaySoundOnEnable>().sound = "tick";
  // The object goes off before its first update, so the sound that was due is not played.
  object.SetActive(false);
  Run(0.1f);
  EXPECT_EQ(Sound::active_sounds.size(), 0u) << "it was never seen";
  for (std::size_t times = 1; times <= 2; ++times) {
    // On, off and on again within one frame must give one sound. The clip lasts half a second, so
    // the sound of the first round still counts in the second.
    for (const bool active : {true, false, true}) object.SetActive(active);
    Run(0.1f);
    EXPECT_EQ(Sound::active_sounds.size(), times);
    object.SetActive(false);
  }
}

TEST_F(Sounds, FadeFromOneTrackToTheNext) {
  Sound::SwitchBackgroundMusic("sound/day", 1, 1);
  Sound::ActiveSound* day = Sound::GetActiveSound("sound/day");
  ASSERT_TRUE(day);
  EXPECT_FLOAT_EQ(day->aus->Volume(), 0.1f);
  EXPECT_GE(day->aus->Time(), 0);  // at once: nothing played before
  Run(1.1f);
  EXPECT_FLOAT_EQ(Sound::GetActiveSound("sound/day")->aus->Volume(), 0.8f);

  // The same track is asked for again, which must neither start it twice nor begin a new fade.
  Sound::SwitchBackgroundMusic("sound/day");
  EXPECT_EQ(Sound::active_sounds.size(), 1u);
  Sound::SwitchBackgroundMusic("sound/night", 1, 1);
  // A negative time means that the source still waits for its delay to pass.
  EXPECT_LT(Sound::GetActiveSound("sound/night")->aus->Time(), 0);  // when the other is silent
  Run(0.5f);
  // Half of the fade of 1 second is over, so 0.8 has come down to 0.4. The sound is looked up
  // anew, since adding one may move the list's entries.
  EXPECT_NEAR(Sound::GetActiveSound("sound/day")->aus->Volume(), 0.4f, 0.02f) << "it fades until the other begins";
  Run(0.6f);
  EXPECT_FALSE(Sound::GetActiveSound("sound/day"));
  EXPECT_GE(Sound::GetActiveSound("sound/night")->aus->Time(), 0);
  Sound::SwitchBackgroundMusic("sound/missing");
  EXPECT_EQ(Sound::current_background_music(), "") << "silence, and the track before may come back";
}

TEST_F(Sounds, FitTheModeOfTheGame) {
  // Idle has two tracks, so the next one differs from the first wherever the jukebox starts;
  // loading has no list at all.
  EXPECT_FALSE(WriteFile(folder / "layouts/sound/music/playlist.json", R"({"children": {
      "idle": {"playlist": {"purpose": "idle", "tracks": ["sound/day", "sound/night"]}},
      "m3": {"playlist": {"purpose": "m3", "tracks": ["sound/day"]}}}})"));
  BackgroundMusicManager music;
  using Mode = BackgroundMusicManager::Mode;
  music.ChangeMode(Mode::Idle);
  EXPECT_FALSE(music.IsPlaying()) << "it was in that mode";
  music.PlayRelevantMusic();
  const std::string first = Sound::current_background_music();
  EXPECT_NE(first, "");
  // The jukebox stays at its track, which Sound finds already playing.
  music.ResumeMusicForMode(Mode::Idle);
  EXPECT_EQ(Sound::current_background_music(), first);
  music.PlayRelevantMusic();
  EXPECT_NE(Sound::current_background_music(), first);
  music.ChangeMode(Mode::M3);
  EXPECT_EQ(Sound::current_background_music(), "sound/day");
  music.ChangeMode(Mode::Loading);
  EXPECT_EQ(Sound::current_background_music(), "sound/day") << "a mode without tracks leaves what plays";
}

TEST_F(Sounds, FollowThePlayersSwitches) {
  Sound::PlayMusic("sound/day", true, 1, 0);
  Sound::PlayOnceAt(*clip, {});
  // The clip is an effect and stops, while the music stays.
  Sound::ApplySettings(true, false);
  EXPECT_EQ(Sound::active_sounds.size(), 1u);
  Sound::PlayOnceAt(*clip, {});
  // Ambience obeys the switch for effects, not the one for music.
  EXPECT_FALSE(Sound::PlayAmbientMusic("sound/night"));
  EXPECT_EQ(Sound::active_sounds.size(), 1u);
  EXPECT_TRUE(Sound::active_sounds[0].aus->ignores_listener_volume);
  // The share is cut to 1, which gives the layout's volume of 0.8.
  Sound::active_sounds[0].SetVolume(2);
  EXPECT_FLOAT_EQ(Sound::active_sounds[0].aus->Volume(), 0.8f);
  int stopped = 0;
  Sound::active_sounds[0].on_stop = [&] { ++stopped; };
  Sound::SwitchBackgroundMusic("sound/night");
  // The night track is last in the list and so stops first; its listener then clears the rest in
  // the middle of the loop. The day track must still be told only once.
  Sound::GetActiveSound("sound/night")->on_stop = Sound::StopAll;
  Sound::ApplySettings(false, true);
  EXPECT_EQ(stopped, 1);
  EXPECT_EQ(Sound::active_sounds.size(), 0u);
  EXPECT_EQ(Sound::current_background_music(), "");
}

TEST_F(Sounds, OfAVictoryLetTheMusicStepBackUntilTheyFade) {
  EXPECT_FALSE(WriteFile(folder / "sounds/fanfare.wav", Wav(16000)));  // two seconds
  EXPECT_FALSE(WriteFile(folder / "layouts/sound/won.json", R"({"clip_link": {"clip": "fanfare"}, "solo_sound": {}})"));
  Sound::PlayOnceAt("sound/won");
  // The clip lasts 2 seconds, so the music is held back until 1 second. At 0.9 it is still low;
  // from 1 on it needs about 0.65 seconds to return, which is over at 1.9.
  Run(0.9f);
  EXPECT_LT(engine::Speakers::BackgroundVolume(), 0.5f);
  Run(1);
  EXPECT_EQ(engine::Speakers::BackgroundVolume(), 1);
}

TEST_F(Sounds, HaveTakesThatFollowOneAnother) {
  EXPECT_FALSE(WriteFile(folder / "sounds/tick_2.wav", Wav(4000)));
  EXPECT_FALSE(WriteFile(folder / "layouts/sound/box.json", R"({"clip_link": {"clip": "tick"}, "takes": 2})"));
  // The starts ask for "tick", "tick_2" and "tick" again. The third is dropped because all three
  // share one prefab.
  for (int i = 0; i < 3; ++i) Sound::PlayOnceAt("sound/box");
  ASSERT_EQ(Sound::active_sounds.size(), 2u) << "another take is no other sound";
  EXPECT_EQ(Sound::active_sounds[0].aus->ClipPath(), "tick");
  EXPECT_EQ(Sound::active_sounds[1].aus->ClipPath(), "tick_2");
}

TEST_F(Sounds, AnswerEveryButtonThatTakesATap) {
  EXPECT_FALSE(WriteFile(folder / "sounds/ui/button_click.wav", Wav(800)));
  ClickSound::InitSource();
  engine::Speakers::StartRecording();
  const auto clicks = [](const SceneObject& tapped) {
    // The hook is called directly, as the input would do for a tap. The click lasts 0.1 seconds
    // and 0.3 are recorded, so none runs on into the next check.
    engine::before_click(tapped);
    return std::ranges::count_if(engine::Speakers::Record(0.3f), [](int sample) { return sample != 0; }) > 0;
  };
  auto& object = SceneObject::Create("button");
  auto& button = object.Add<Button>();
  EXPECT_TRUE(clicks(object));
  button.pressed_scale = 1;
  EXPECT_FALSE(clicks(object)) << "it lies behind a window, and takes the taps beside it";
  button.pressed_scale = 0.9f;
  button.interactable = false;
  EXPECT_FALSE(clicks(object));
  button.interactable = true;
  // Both of its paths are empty, yet its presence alone keeps the common click away.
  object.Add<ClickSound>();
  EXPECT_FALSE(clicks(object)) << "it has a sound of its own, or none";
  engine::TurnOffSpeakers();
}

TEST_F(Sounds, AreHeardByOneListener) {
  auto& other = SceneObject::Create("camera").Add<AudioListener>();
  Sound::Init();
  // The second call must find the first one's guard: two listeners remain, the camera's and the
  // guard's.
  Sound::Init();
  std::vector<AudioListener*> all;
  game.scenes.Collect(all);
  EXPECT_EQ(all.size(), 2u);
  EXPECT_FALSE(other.IsEnabled());
}

}  // namespace
}  // namespace game
