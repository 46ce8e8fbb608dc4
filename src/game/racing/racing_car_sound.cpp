#include "game/racing/racing_car_sound.h"

#include <cmath>

#include "core/sound_manager.h"
#include "game/character/character_controller_base.h"

namespace Game {

// A tenth of a second that can be repeated without a seam.
static std::shared_ptr<const Engine::AudioClip> Hum() {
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
  movement = Object().Get<CharacterMovementBase>();
  source = Object().Get<Engine::AudioSource>();
  bool isMine = movement && movement->Controller() && movement->Controller()->IsPlayer();
  if (!source || !isMine) return;
  source->SetClip(Hum());
  source->Play();
}

void RacingCarSound::OnUpdate() {
  constexpr float gear = 14, idle = 0.7f, perGear = 0.13f, inGear = 0.55f;
  if (!source || !source->IsPlaying()) return;
  float gears = movement->Velocity.Length() / gear, whole = std::min(std::floor(gears), 4.f);
  source->SetPitch(idle + whole * perGear + std::min(gears - whole, 1.2f) * inGear);
  source->SetMute(Tavi::SoundManager::Instance().IsMuteSFX());
}

}  // namespace Game
