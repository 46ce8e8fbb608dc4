// Plays scores and writes them down as sound files: sounds SCORE.json OUT.wav
#include <array>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <fstream>
#include <nlohmann/json.hpp>
#include <sstream>

namespace {

constexpr int Rate = 22050;
constexpr double Pi = 3.14159265358979;

// How the parts of a note sound, one after the other overtone, and how fast they fade.
struct Instrument {
  std::vector<double> overtones;
  double attack, fade;  // seconds
};

Instrument Find(const std::string& name) {
  if (name == "bell") return {{1, 0, 0.35, 0, 0.12}, 0.002, 0.5};
  if (name == "pluck") return {{1, 0.5, 0.25, 0.12, 0.06}, 0.004, 0.35};
  if (name == "bass") return {{1, 0.6, 0.1}, 0.01, 0.5};
  if (name == "pad") return {{1, 0.25, 0.12, 0.05}, 0.25, 1.8};
  throw std::runtime_error("nobody plays the " + name);
}

// "A4" is 440 Hz.
double Frequency(const std::string& note) {
  static constexpr std::array<int, 7> steps{9, 11, 0, 2, 4, 5, 7};  // from A to G, above C
  int step = steps.at(std::size_t(note.at(0) - 'A')) + (note.find('#') != note.npos) - (note.find('b') != note.npos);
  return 440 * std::pow(2, (step - 9 + 12 * (note.back() - '4')) / 12.0);
}

class Sound {
 public:
  void Add(const Instrument& instrument, double frequency, double start, double length, double volume) {
    double end = start + length + instrument.fade;
    if (samples.size() < std::size_t(end * Rate)) samples.resize(std::size_t(end * Rate));
    for (auto i = std::size_t(start * Rate); i < samples.size() && double(i) < end * Rate; ++i) {
      double time = double(i) / Rate - start, value = 0;
      for (std::size_t n = 0; n < instrument.overtones.size(); ++n)
        value +=
            instrument.overtones[n] * std::sin(2 * Pi * frequency * double(n + 1) * time) * std::exp(-time * double(n));
      double release = std::max(0.0, time - length);
      double loudness = std::min(1.0, time / instrument.attack) * std::exp(-time / instrument.fade * 0.7) *
                        std::max(0.0, 1 - release / instrument.fade);
      samples[i] += value * loudness * volume;
    }
  }

  // Until the last note has begun to fade; music goes on from there.
  void Write(const char* path, double seconds) {
    if (seconds > 0) samples.resize(std::size_t(seconds * Rate));
    double loudest = 0.01;
    for (double sample : samples) loudest = std::max(loudest, std::abs(sample));
    std::ofstream file(path, std::ios::binary);
    auto put = [&](std::uint32_t value, int bytes) {
      for (int i = 0; i < bytes; ++i) file.put(char(value >> 8 * i));
    };
    auto size = std::uint32_t(samples.size() * 2);
    file << "RIFF";
    put(36 + size, 4);
    file << "WAVEfmt ";
    put(16, 4), put(1, 2), put(1, 2), put(Rate, 4), put(Rate * 2, 4), put(2, 2), put(16, 2);
    file << "data";
    put(size, 4);
    for (double sample : samples) put(std::uint32_t(std::int32_t(sample / loudest * 0.7 * 32767)), 2);
  }

 private:
  std::vector<double> samples;
};

}  // namespace

// { "tempo": 100, "beats": 32, "parts": [ { "plays": "pluck", "volume": 0.5, "notes": "C4 1 E4+G4 0.5 - 0.5" } ] }
// Notes have their length in beats; "-" is a rest, "+" a chord.
int main(int count, char** arguments) try {
  if (count != 3) throw std::runtime_error("sounds SCORE.json OUT.wav");
  std::ifstream file(arguments[1]);
  auto score = nlohmann::json::parse(file);
  double beat = 60 / score.value("tempo", 120.0);
  Sound sound;
  for (auto& part : score.at("parts")) {
    auto instrument = Find(part.at("plays"));
    std::istringstream notes(part.at("notes").get<std::string>());
    std::string chord, note;
    double length = 0, now = 0;
    while (notes >> chord >> length) {
      std::istringstream together(chord);
      while (std::getline(together, note, '+'))
        if (note != "-") sound.Add(instrument, Frequency(note), now, length * beat, part.value("volume", 0.5));
      now += length * beat;
    }
  }
  sound.Write(arguments[2], score.value("beats", 0.0) * beat);
  return 0;
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
