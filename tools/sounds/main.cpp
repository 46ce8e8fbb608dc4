// Makes sound files from scores: sounds SCORE.json OUT.wav
#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <fstream>
#include <nlohmann/json.hpp>
#include <random>
#include <sstream>

using nlohmann::json;

namespace {

constexpr int Rate = 22050;
constexpr double Pi = 3.14159265358979;

// How an instrument sounds: its overtones, and how fast a note starts and fades.
struct Instrument {
  std::vector<double> overtones;  // the loudness of each; without any, it is noise around the note
  double attack, fade;            // seconds
};

Instrument Find(const std::string& name) {
  if (name == "bell") return {{1, 0, 0.35, 0, 0.12}, 0.002, 0.5};
  if (name == "pluck") return {{1, 0.5, 0.25, 0.12, 0.06}, 0.004, 0.35};
  if (name == "bass") return {{1, 0.6, 0.1}, 0.01, 0.5};
  if (name == "flute") return {{1, 0.18, 0.08}, 0.06, 0.9};
  if (name == "hands") return {{}, 0.001, 0.07};
  if (name == "pad") return {{1, 0.25, 0.12, 0.05}, 0.25, 1.8};
  throw std::runtime_error("nobody plays the " + name);
}

// Noise around a frequency: random values that have passed a resonant filter.
class Noise {
 public:
  explicit Noise(double frequency) : swing(2 * Sharpness * std::cos(2 * Pi * frequency / Rate)) {}
  double Next() {
    double value = swing * last - Sharpness * Sharpness * beforeLast + (double(random()) / random.max() - 0.5);
    beforeLast = last;
    return last = value;
  }

 private:
  static constexpr double Sharpness = 0.93;
  std::minstd_rand random;
  double swing, last = 0, beforeLast = 0;
};

// "A4" is 440 Hz.
double Frequency(const std::string& note) {
  static constexpr std::array<int, 7> steps{9, 11, 0, 2, 4, 5, 7};  // semitones above C, from A to G
  int step = steps.at(std::size_t(note.at(0) - 'A')) + (note.find('#') != note.npos) - (note.find('b') != note.npos);
  return 440 * std::pow(2, (step - 9 + 12 * (note.back() - '4')) / 12.0);
}

class Sound {
 public:
  void Add(const Instrument& instrument, double frequency, double start, double length, double volume) {
    double end = start + length + instrument.fade;
    if (samples.size() < std::size_t(end * Rate)) samples.resize(std::size_t(end * Rate));
    Noise noise(frequency);
    for (auto i = std::size_t(start * Rate); i < samples.size() && double(i) < end * Rate; ++i) {
      double time = double(i) / Rate - start, value = instrument.overtones.empty() ? noise.Next() : 0;
      for (std::size_t n = 0; n < instrument.overtones.size(); ++n)
        value +=
            instrument.overtones[n] * std::sin(2 * Pi * frequency * double(n + 1) * time) * std::exp(-time * double(n));
      double release = std::max(0.0, time - length);
      double loudness = std::min(1.0, time / instrument.attack) * std::exp(-time / instrument.fade * 0.7) *
                        std::max(0.0, 1 - release / instrument.fade);
      samples[i] += value * loudness * volume;
    }
  }

  // If `seconds` isn't 0, the sound ends there, even if the last notes haven't faded: music then starts again.
  std::vector<std::int16_t> Render(double seconds, double loudness) const {
    double loudest = 0.01;
    for (double sample : samples) loudest = std::max(loudest, std::abs(sample));
    std::vector<std::int16_t> rendered;
    for (double sample : samples) rendered.push_back(std::int16_t(sample / loudest * loudness * 32767));
    if (seconds > 0) rendered.resize(std::size_t(seconds * Rate));
    return rendered;
  }

 private:
  std::vector<double> samples;
};

// Packs samples into four bits each (IMA ADPCM): how far the next one lies from the last, in steps that grow and shrink
// with the sound.
class Packer {
 public:
  static constexpr int BlockBytes = 1024, BlockSamples = (BlockBytes - 4) * 2 + 1;

  std::string Pack(std::vector<std::int16_t> samples) {
    samples.resize((samples.size() + BlockSamples - 1) / BlockSamples * BlockSamples);
    std::string bytes;
    for (std::size_t start = 0; start < samples.size(); start += BlockSamples) {
      value = samples[start];
      bytes += {char(value), char(value >> 8), char(step), 0};
      for (std::size_t i = start + 1; i < start + BlockSamples; i += 2) {
        int first = Next(samples[i]);
        bytes += char(first | Next(samples[i + 1]) << 4);
      }
    }
    return bytes;
  }

 private:
  int Next(int sample) {
    static constexpr std::array<int, 89> sizes{
        7,    8,     9,     10,    11,    12,    13,    14,    16,    17,    19,    21,    23,    25,   28,
        31,   34,    37,    41,    45,    50,    55,    60,    66,    73,    80,    88,    97,    107,  118,
        130,  143,   157,   173,   190,   209,   230,   253,   279,   307,   337,   371,   408,   449,  494,
        544,  598,   658,   724,   796,   876,   963,   1060,  1166,  1282,  1411,  1552,  1707,  1878, 2066,
        2272, 2499,  2749,  3024,  3327,  3660,  4026,  4428,  4871,  5358,  5894,  6484,  7132,  7845, 8630,
        9493, 10442, 11487, 12635, 13899, 15289, 16818, 18500, 20350, 22385, 24623, 27086, 29794, 32767};
    int size = sizes[std::size_t(step)], way = sample - value, code = std::min(std::abs(way) * 4 / size, 7);
    int moved = (size >> 3) + (code & 4 ? size : 0) + (code & 2 ? size >> 1 : 0) + (code & 1 ? size >> 2 : 0);
    value = std::clamp(way < 0 ? value - moved : value + moved, -32768, 32767);
    step = std::clamp(step + (code < 4 ? -1 : (code - 3) * 2), 0, 88);
    return way < 0 ? code | 8 : code;
  }

  int value = 0, step = 0;
};

void Write(const char* path, const std::vector<std::int16_t>& samples) {
  std::ofstream file(path, std::ios::binary);
  auto put = [&](std::size_t value, int bytes) {
    for (int i = 0; i < bytes; ++i) file.put(char(value >> 8 * i));
  };
  auto data = Packer().Pack(samples);
  file << "RIFF";
  put(40 + data.size(), 4);
  file << "WAVEfmt ";
  put(20, 4), put(0x11, 2), put(1, 2), put(Rate, 4), put(Rate / 2, 4), put(Packer::BlockBytes, 2), put(4, 2), put(2, 2);
  put(Packer::BlockSamples, 2);
  file << "data";
  put(data.size(), 4);
  file << data;
}

// Reads scores:
//
//   { "tempo": 100, "parts": [ { "plays": "pluck", "volume": 0.5, "notes": "C4 1 E4+G4 0.5 - 0.5" } ] }
//
// Each note is followed by its length in beats; "-" is a rest, "+" makes a chord. "loudness" is that of the whole
// sound, up to 1. A longer piece consists of sections, each with a row of chords. The band plays its patterns once for
// each chord. They are written like notes: 1 is the chord's root, 3 its third, 5 its fifth and 8 its octave.
//
//   { "form": "walk rest walk",
//     "band": [ { "plays": "bass", "volume": 0.4, "lowest": "G2", "pattern": "1 3 5 1" } ],
//     "sections": { "walk": { "chords": "C Am F G", "parts": [ … ] }, … } }
class Reader {
 public:
  explicit Reader(const json& score) : score(score), beat(60 / score.value("tempo", 120.0)) {}

  void Play() {
    if (score.contains("parts")) PlayParts(score["parts"]);
    std::istringstream form(score.value("form", ""));
    for (std::string name; form >> name;) {
      auto& section = score.at("sections").at(name);
      if (section.contains("parts")) PlayParts(section["parts"]);
      std::istringstream chords(section.at("chords").get<std::string>());
      for (std::string chord; chords >> chord; start += BeatsOfChord)
        for (auto& part : score.at("band"))
          if (part.at("plays") != json(section.value("without", ""))) PlayPattern(part, chord);
    }
  }

  void Write(const char* path) const { ::Write(path, sound.Render(start * beat, score.value("loudness", 0.7))); }

 private:
  static constexpr double BeatsOfChord = 4;

  void PlayParts(const json& parts) {
    for (auto& part : parts) PlayNotes(part, part.at("notes"), Frequency);
  }

  void PlayPattern(const json& part, const std::string& chord) {
    double lowest = Frequency(part.at("lowest")), root = Frequency(chord.substr(0, 1) + "1");
    while (root < lowest * 0.999) root *= 2;
    bool isMinor = chord.ends_with('m');
    PlayNotes(part, part.at("pattern"), [=](const std::string& degree) {
      int steps = degree == "3" ? 4 - isMinor : degree == "5" ? 7 : degree == "8" ? 12 : 0;
      return root * std::pow(2, steps / 12.0);
    });
  }

  template <class F>
  void PlayNotes(const json& part, const std::string& notes, F frequencyOf) {
    auto instrument = Find(part.at("plays"));
    std::istringstream in(notes);
    std::string chord, note;
    double length = 0, now = start;
    while (in >> chord >> length) {
      std::istringstream together(chord);
      while (std::getline(together, note, '+'))
        if (note != "-") sound.Add(instrument, frequencyOf(note), now * beat, length * beat, part.value("volume", 0.5));
      now += length;
    }
  }

  const json& score;
  double beat, start = 0;  // of the current section, in beats
  Sound sound;
};

}  // namespace

int main(int count, char** arguments) try {
  if (count != 3) throw std::runtime_error("sounds SCORE.json OUT.wav");
  std::ifstream file(arguments[1]);
  auto score = json::parse(file);
  Reader reader(score);
  reader.Play();
  reader.Write(arguments[2]);
  return 0;
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
