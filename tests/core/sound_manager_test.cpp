/*
 * Checks sound from the decoding of a file up to the triggers that start it. The first tests need
 * no app: they give clips and samples straight to the decoder, the limiter and the mixer. The
 * others use a fixture with two silent tracks of 20 seconds, let time pass, and ask the manager
 * which clip plays, how loud, and how many effects are sounding.
 */
#include "core/sound_manager.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "core/sound_triggers.h"
#include "engine/application.h"
#include "engine/audio/audio_output.h"
#include "engine/files.h"
#include "engine/register.h"
#include "engine/scene_object.h"
#include "engine/template.h"
#include "support/test_app.h"
#include "support/test_folder.h"

using namespace Tavi;

namespace {

// A silent sound file with 100 samples a second, of one byte each.
std::string Wav(int seconds) {
  std::string wav = "RIFF----WAVEfmt ";
  // Appends the lowest byte first, as WAV files require.
  auto put = [&](std::uint32_t number, int bytes) {
    for (int i = 0; i < bytes; ++i) wav += char(number >> 8 * i);
  };
  // The format block: its size of 16 bytes, uncompressed samples, one channel, 100 samples and 100
  // bytes a second, one byte per sample, 8 bits.
  put(16, 4);
  put(1, 2);
  put(1, 2);
  put(100, 4);
  put(100, 4);
  put(1, 2);
  put(8, 2);
  wav += "data";
  put(std::uint32_t(seconds * 100), 4);
  // Samples of 8 bits have no sign, so silence is 0x80, not 0.
  return wav.append(std::size_t(seconds * 100), '\x80');
}

struct SoundTest : testing::Test {
  SoundTest() {
    Engine::RegisterEngine();
    // The files have to be there before the catalog is initialized, as the tracks are loaded
    // through it.
    for (auto* name : {"a", "b"}) Engine::WriteFile(folder / (std::string(name) + ".wav"), Wav(20));
    Engine::Application::Current().SetContentFolder(folder);
    Engine::AssetCatalog::Current().Initialize();
    Sound();
    game.Frames(2);
  }

  static SoundManager& Sound() { return SoundManager::Instance(); }
  static float Volume() { return Sound().Source().Volume(); }
  static std::string Playing() {
    auto& clip = Sound().Source().Clip();
    // Without a slash, rfind gives npos, and adding 1 makes it 0, so the whole name is returned.
    return clip ? clip->name.substr(clip->name.rfind('/') + 1) : "";
  }
  static Track Named(const std::string& name) {
    return std::make_shared<AssetReference<Engine::AudioClip>>("Assets/Local/" + name + ".wav");
  }
  static int Effects(bool skipDuplicatedLast) {
    int playing = 0;
    // Sources stay in the pool after their sound has ended, so only those that play are counted.
    for (auto& source : Sound().Effects(skipDuplicatedLast).Sources()) playing += source->IsPlaying();
    return playing;
  }

  TestFolder folder;
  TestApp game;
};

}  // namespace

TEST(AudioClip, IsAsLoudAsItsFile) {
  auto wav = Wav(1);
  wav.back() = '\xff';  // the loudest byte
  auto clip = Engine::AudioClip::Decode(wav, "click");
  ASSERT_EQ(clip->samples.size(), 100u);
  EXPECT_EQ(clip->samples[0], 0);
  // 0xFF is 127 steps above the middle, and 127 * 256 = 32512 is close enough to the largest
  // sample.
  EXPECT_NEAR(clip->samples.back(), 32767, 300);
}

// Sounds that are cut off at the loudspeaker's limits stay there for many samples, and crackle.
TEST(AudioLimiter, LoudSoundsKeepTheirShape) {
  constexpr int frames = Engine::AudioOutput::Rate / 10;
  std::vector<float> stereo;
  // Both channels get the same wave, with peaks of 1.8, far above the limit of 1.
  for (int i = 0; i < frames * 2; ++i) stereo.push_back(1.8f * std::sin(float(i / 2) * 0.05f));
  Engine::AudioLimiter limiter;
  limiter.Apply(stereo.data(), frames);
  EXPECT_EQ(*std::max_element(stereo.begin(), stereo.end()), 1);
  // Skips the first half, in which the limiter may still adjust. Merely cutting the wave at 1
  // would leave about 31 percent of the samples at the limit; 5 percent are allowed.
  EXPECT_LT(std::count_if(stereo.begin() + frames, stereo.end(), [](float each) { return each > 0.999f; }),
            frames / 20);
}

// Repeating the samples of a slower clip would add a metallic fizz.
TEST(AudioOutput, ConnectsSamplesWithStraightLines) {
  constexpr int rate = Engine::AudioOutput::Rate;
  // At half the rate, a value midway is heard between two samples: 200 between 0 and 400. A loop
  // also connects the last sample with the first, giving -100 after -200, while a clip that ends
  // holds its last value. At a pitch of 1.5 the second position is 1.5, between 400 and -200,
  // which gives 100.
  struct {
    const char* name;
    int rate, channels;
    float pitch;
    bool loop;
    std::vector<std::int16_t> samples;
    // An empty right side means that it sounds like the left one.
    std::vector<float> left, right;
  } cases[] = {
      {"half the rate", rate / 2, 1, 1, false, {0, 400, -200}, {0, 200, 400, 100, -200, -200}, {}},
      {"a loop", rate / 2, 1, 1, true, {0, 400, -200}, {0, 200, 400, 100, -200, -100, 0, 200, 400}, {}},
      {"the same rate", rate, 1, 1, true, {0, 400, -200}, {0, 400, -200, 0, 400}, {}},
      {"a low pitch", rate, 1, 0.25f, false, {100, 200}, {100, 125, 150, 175, 200, 200, 200, 200}, {}},
      {"a high pitch", rate, 1, 1.5f, true, {0, 400, -200}, {0, 100, 0, 100, 0}, {}},
      {"two channels", rate / 2, 2, 1, false, {0, 10, 400, 30}, {0, 200, 400, 400}, {10, 20, 30, 30}},
      {"one sample", rate / 2, 1, 8, true, {50}, {50, 50, 50}, {}},
      {"nothing", rate, 1, 1, true, {}, {}, {}},
  };
  for (auto& [name, clipRate, channels, pitch, loop, samples, left, right] : cases) {
    auto clip = std::make_shared<Engine::AudioClip>();
    clip->rate = clipRate;
    clip->channels = channels;
    clip->samples = samples;
    Engine::AudioOutput::Voice voice{clip, 0, 32768, loop, pitch};
    std::vector<float> heard[2];
    bool goesOn = true;
    // Asks for one frame more than expected, so that a voice that should end gets the chance to do
    // so. The extra frame of a loop is cut off below.
    while (heard[0].size() < left.size() + 1 && goesOn) {
      float frame[2] = {};
      goesOn = Engine::AudioOutput::MixVoice(voice, frame, 1);
      for (int side : {0, 1})
        if (goesOn) heard[side].push_back(frame[side]);
    }
    EXPECT_EQ(goesOn, loop && !samples.empty()) << name;
    for (auto& side : heard) side.resize(std::min(side.size(), left.size()));
    EXPECT_EQ(heard[0], left) << name;
    EXPECT_EQ(heard[1], right.empty() ? left : right) << name;
  }
}

TEST_F(SoundTest, TracksFadeAndFollowEachOther) {
  Sound().PlayBGMs({Named("a"), Named("b")}, 2);
  game.Pass(1.1);
  EXPECT_EQ(Playing(), "a.wav") << "silence needs no time to fade";
  EXPECT_NEAR(Volume(), 0.5f, 0.1f);
  game.Pass(13);
  EXPECT_EQ(Playing(), "a.wav");
  EXPECT_EQ(Volume(), 1);
  // Now at 16.1 seconds: the track of 20 seconds already fades out, and two seconds later the next
  // one has taken over.
  game.Pass(2);
  EXPECT_LT(Volume(), 1) << "the next one begins before this one has ended";
  game.Pass(2);
  EXPECT_EQ(Playing(), "b.wav");
  // By second 36 the list has come round to its first track.
  game.Pass(18);
  EXPECT_EQ(Playing(), "a.wav");
}

TEST_F(SoundTest, ANewTrackOutlivesTheEndOfTheLastOne) {
  Sound().PlayBGM(Named("a"), 1);
  game.Pass(3);
  Sound().StopBGM(2);
  game.Pass(1);
  EXPECT_NEAR(Volume(), 0.5f, 0.05f);
  // Comes in the middle of the fade. The end of that fade, due a second later, must not stop the
  // new track.
  Sound().PlayBGM(Named("b"), 0);
  game.Pass(4);
  EXPECT_EQ(Playing(), "b.wav");
  EXPECT_EQ(Volume(), 1);
  Sound().StopBGM(0);
  EXPECT_EQ(Playing(), "");
}

TEST_F(SoundTest, Effects) {
  auto clip = Engine::AudioClip::Decode(Wav(1), "effect");
  // Sounds that skip duplicates and those that don't have pools of their own. In the first pool
  // the second call is ignored, in the other both sound.
  for (int i = 0; i < 2; ++i) {
    Sound().PlaySFX(clip, true);
    Sound().PlaySFX(clip, false);
  }
  EXPECT_EQ(Effects(true), 1) << "it sounds already";
  EXPECT_EQ(Effects(false), 2);
  Sound().MuteSFX(false);
  EXPECT_EQ(Effects(false), 0) << "unmuting stops them too";
  Sound().MuteSFX(true);
  // While muted, nothing starts.
  Sound().PlaySFX(clip);
  EXPECT_EQ(Effects(false), 0);
  Sound().MuteSFX(false);
  Sound().PlaySFX(clip);
  // Longer than the clip, so its source is free again and has let go of it.
  game.Pass(1.1);
  EXPECT_EQ(Sound().Effects(false).Sources().size(), 2u) << "sources are used again";
  EXPECT_EQ(Sound().Effects(false).Sources()[0]->Clip(), nullptr);
}

TEST_F(SoundTest, PoolsGrowByCopiesOfTheirPrototype) {
  // The fixture has created a manager already; it has to go, or the one of the template would not
  // become the instance.
  SingletonManager::Clear();
  Engine::ComponentClasses::Register<SoundManager>();
  Engine::Template::Parse(
      R"({ "name": "sounds", "components": [ { "is": "SoundManager", "sfx": { "Prototype": "quiet" } } ],
    "children": [ { "name": "quiet", "components": [ { "is": "AudioSource", "volume": 0.25 } ] } ] })")
      ->Instantiate();
  Sound().PlaySFX(Engine::AudioClip::Decode(Wav(1), "effect"));
  // Only the prototype has this volume, so the source must be a copy of it.
  EXPECT_EQ(Sound().Effects(false).Sources()[0]->Volume(), 0.25f);
}

TEST_F(SoundTest, ATriggerWaitsForItsDelay) {
  Engine::ComponentClasses::Register<SoundOnEnable>();
  auto& object = Engine::Template::Parse(R"({ "name": "bell", "components": [
    { "is": "SoundOnEnable", "clip": { "key": "Assets/Local/a.wav" }, "delay": 1 } ] })")
                     ->Instantiate();
  game.Pass(0.5);
  // Half a second before the sound is due, which cancels it. Enabling the object again starts the
  // full delay anew.
  object.SetActive(false);
  game.Pass(1);
  EXPECT_EQ(Effects(false), 0);
  object.SetActive(true);
  game.Pass(1.1);
  EXPECT_EQ(Effects(false), 1);
  Sound().MuteSFX(true);
  object.SetActive(false);
  object.SetActive(true);
  // The sound comes due while muted and is dropped, not kept for later. The next one still lacks a
  // hundredth of a second when the sound returns, so nothing may be heard.
  game.Pass(1.1);
  object.SetActive(false);
  object.SetActive(true);
  game.Pass(0.99);
  Sound().MuteSFX(false);
  EXPECT_EQ(Effects(false), 0);
}

TEST_F(SoundTest, SoundsOfMotionsAreOnlyHeardNearTheCamera) {
  Engine::Template::Parse(R"({ "name": "eye", "tag": "MainCamera", "components": [{ "is": "Camera" }] })")
      ->Instantiate();
  auto& person = Engine::SceneObject::Create("person");
  auto& sounds = person.Add<SoundFromAnimation>();
  // The camera has no position of its own in the template. At a distance of 80 the event is still
  // accepted, but makes no sound.
  for (auto [away, heard] : {std::pair(80.f, 0), std::pair(8.f, 1)}) {
    person.SetPosition({0, 0, away});
    EXPECT_TRUE(sounds.OnClipEvent("sfx", "Assets/Local/a.wav"));
    game.Pass(0.1);
    EXPECT_EQ(Effects(false), heard);
  }
}
