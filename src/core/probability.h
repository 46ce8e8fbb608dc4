#pragma once
#include <span>
#include <stdexcept>
#include <utility>
#include <vector>

namespace Tavi {

// Draws yes or no.
struct ProbabilityFloat {
  float Value = 0;  // the probability of yes: 0 is never, 1 is always

  bool Generate() const;
  // The result for a random number from 0 to 1.
  static bool IsTrue(float probability, float random);
};

namespace Detail {
float DrawProbability();
// Adds up the probabilities. Returns the index of the one at which the sum exceeds `random` or, if it never does, of
// the first one that isn't 0.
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
