#pragma once
#include <deque>
#include <stdexcept>
#include <utility>

namespace Tavi {

// A stack that can also drop its oldest elements, so that a history stays short. Iterates from the oldest one on.
template <class T>
class DequeuableStack {
 public:
  int Count() const { return int(elements.size()); }
  auto begin() const { return elements.begin(); }
  auto end() const { return elements.end(); }

  void Push(T t) { elements.push_back(std::move(t)); }
  // Removes and returns the newest element.
  T Pop() {
    T t = std::move(Checked().back());
    elements.pop_back();
    return t;
  }
  // Removes and returns the oldest element.
  T Dequeue() {
    T t = std::move(Checked().front());
    elements.pop_front();
    return t;
  }
  void CutoutOld(int count) {
    for (; count > 0; --count) Dequeue();
  }
  void Clear() { elements.clear(); }

 private:
  std::deque<T>& Checked() {
    if (elements.empty()) throw std::out_of_range("the stack is empty");
    return elements;
  }

  std::deque<T> elements;
};

}  // namespace Tavi
