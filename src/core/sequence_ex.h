#pragma once
#include <algorithm>
#include <functional>
#include <iterator>
#include <ranges>
#include <vector>

namespace Tavi {

// A sorted copy of a list. It remembers its order, so that a further key can break the ties.
template <class T>
class Ordered : public std::vector<T> {
 public:
  // Negative when a comes first.
  using Order = std::function<int(const T& a, const T& b)>;

  Ordered(std::vector<T> source, Order by) : std::vector<T>(std::move(source)), order(std::move(by)) {
    std::ranges::stable_sort(*this, [this](const T& a, const T& b) { return order(a, b) < 0; });
  }
  Ordered ThenBy(Order next) const {
    return Ordered(*this, [first = order, next = std::move(next)](const T& a, const T& b) {
      int result = first(a, b);
      return result ? result : next(a, b);
    });
  }

 private:
  Order order;
};

namespace SequenceEx {

// Elements with equal keys keep their order. Sorting the result again only orders elements that were equal before.
template <std::ranges::input_range S, class Key>
auto SortBy(const S& source, Key keySelector, bool descending = false) {
  using T = std::ranges::range_value_t<S>;
  auto by = [keySelector = std::move(keySelector), sign = descending ? -1 : 1](const T& a, const T& b) {
    const auto& first = std::invoke(keySelector, a);
    const auto& second = std::invoke(keySelector, b);
    return first < second ? -sign : second < first ? sign : 0;
  };
  if constexpr (requires { source.ThenBy(by); })
    return source.ThenBy(std::move(by));
  else
    return Ordered<T>({std::ranges::begin(source), std::ranges::end(source)}, std::move(by));
}

template <std::ranges::input_range S, class Key>
auto SortByDescending(const S& source, Key keySelector) {
  return SortBy(source, std::move(keySelector), true);
}

}  // namespace SequenceEx

namespace ArrayEx {

bool ValidateRange(const std::ranges::sized_range auto& array, std::ptrdiff_t index) {
  return index >= 0 && index < std::ptrdiff_t(std::ranges::size(array));
}

}  // namespace ArrayEx

}  // namespace Tavi
