/*
 * Loops one computed clip as a car's engine and adjusts its pitch, volume and muting in each
 * frame. The speed is measured from how far the object has moved, so this works without asking a
 * controller.
 */
#include "game/racing/racing_car_sound.h"

#include <cmath>

#include "core/sound_manager.h"
#include "engine/camera.h"
#include "engine/clock.h"
#include "engine/scene_object.h"
#include "game/racing/racing_car.h"

namespace Game {

// A tenth of a second of engine sound that repeats without a seam.
static std::shared_ptr<const Engine::AudioClip> Hum() {
  // 70 Hz make exactly 7 waves in a tenth of a second, so the end fits the beginning. The factors
  // add up to 1.41, but the waves don't peak together: their sum stays just below 1 and fits into
  // 16 bits.
  constexpr float hertz = 70, overtones[] = {0.5f, 0.34f, 0.22f, 0.18f, 0.1f, 0.07f};
  auto clip = std::make_shared<Engine::AudioClip>();
  clip->samples.resize(std::size_t(clip->rate / 10));
  for (std::size_t i = 0; i < clip->samples.size(); ++i) {
    float sum = 0;
    for (int n = 0; n < int(std::size(overtones)); ++n)
      sum += overtones[n] * std::sin(2 * Engine::Pi * hertz * float((n + 1) * int(i)) / float(clip->rate));
    clip->samples[i] = std::int16_t(sum * 32767);
  }
  return clip;
}

void RacingCarSound::OnStart() {
  static const auto hum = Hum();
  source = Object().Get<Engine::AudioSource>();
  if (!source) return;
  volume = source->Volume();
  place = Object().Position();
  source->SetClip(hum);
  source->Play();
}

void RacingCarSound::OnUpdate() {
  constexpr float gear = 14, idle = 0.7f, perGear = 0.13f, inGear = 0.55f, agility = 8, farAway = 70;
  float seconds = Engine::Clock::Current().DeltaTime();
  auto* ear = Engine::Camera::Main();
  if (!source || !ear || seconds <= 0) return;
  float moved = (Object().Position() - std::exchange(place, Object().Position())).Length();
  float fastest = Object().Get<CharacterObjectRacingCarOption>()->GetTopSpeed(true);
  // The limit to the top speed absorbs sudden jumps in position, and the clamp keeps a long frame
  // from overshooting.
  speed += (std::min(moved / seconds, fastest) - speed) * Engine::Clamp01(agility * seconds);
  // At a speed of 35, 2 whole gears and a half give a pitch of 0.7 + 0.26 + 0.275 = 1.235. The
  // pitch drops at each change of gear, up to the fourth.
  float gears = speed / gear, whole = std::min(std::floor(gears), 4.f);
  source->SetPitch(idle + whole * perGear + std::min(gears - whole, 1.2f) * inGear);
  // Squared below: at 35 m, a quarter of the volume is left, and from 70 m on nothing.
  float nearness = 1 - Engine::Clamp01((ear->Object().Position() - place).Length() / farAway);
  source->SetVolume(volume * nearness * nearness);
  source->SetMute(Tavi::SoundManager::Instance().IsMuteSFX());
}

}  // namespace Game
