#pragma once
#include <span>
#include <stdexcept>
#include <utility>
#include <vector>

namespace Tavi {

// A yes-or-no draw.
struct ProbabilityFloat {
  float Value = 0;  // below 0 never, above 1 always

  bool Generate() const;
  // What a draw of `random`, 0 to 1, decides.
  static bool IsTrue(float probability, float random);
};

namespace Detail {
float DrawProbability();
// The first whose running sum exceeds the draw; if none does, the first possible one, else the first.
std::size_t PickProbability(std::span<const float> probabilities, float random);
}  // namespace Detail

// Draws one of its tags. The probabilities should add up to 1.
template <class T>
class ProbabilityFloatStack {
 public:
  void Add(float value, T tag) {
    probabilities.push_back(value);
    tags.push_back(std::move(tag));
  }
  const T& Generate() const { return Generate(Detail::DrawProbability()); }
  const T& Generate(float random) const {
    if (tags.empty()) throw std::logic_error("there is nothing to draw from");
    return tags[Detail::PickProbability(probabilities, random)];
  }

 private:
  std::vector<float> probabilities;
  std::vector<T> tags;
};

}  // namespace Tavi
