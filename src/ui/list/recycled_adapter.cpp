/*
 * Stores a list's elements and fetches further ones through the subclass's `RequestElements`, one
 * request at a time. `list` holds the order and `byId` finds elements by identifier, while each
 * element's `Seq` is its index in `list`, so storing and removing update all of them together.
 * `RequestNext` serves stored elements at once and otherwise starts a request, whose elements a
 * later call finds.
 */
#include "ui/list/recycled_adapter.h"

#include <algorithm>

#include "engine/log.h"
#include "ui/list/list_builder.h"
#include "ui/list/recycled_scroll_view.h"

namespace Tavi {

static constexpr Engine::Vector2 SizeWithoutFile{600, 480};

void ListAdapterBase::OnMadeForField() {
  Object().GetOrAdd<Engine::RectTransform>().SetSizeDelta(SizeWithoutFile);
  if (auto* row = RowClass()) BuildList(Object(), *row).Refresh();
}

// Resets `isRequesting` even if the request or the handling of its answer throws. Otherwise, the list would refuse
// every later request.
void ListAdapterBase::Ask(bool refresh, const std::function<void(Elements, bool)>& onDone) {
  struct End {
    bool& isRequesting;
    ~End() { isRequesting = false; }
  };
  isRequesting = true;
  try {
    RequestElements(refresh, [this, onDone](Elements result, bool last) {
      // `isRequesting` stays true while `onDone` runs, so a request made from inside it is
      // refused.
      End end{isRequesting};
      onDone(std::move(result), last);
    });
  } catch (...) {
    isRequesting = false;
    throw;
  }
}

void ListAdapterBase::Refresh(std::function<void(bool)> onDone) {
  if (isRequesting) return onDone(false);
  // A failed refresh leaves the stored elements and `isLast` as they were.
  Ask(true, [this, onDone](Elements result, bool last) {
    if (!result) return onDone(false);
    isLast = last;
    list.clear();
    byId.clear();
    for (auto& element : *result) StoreElement(element);
    onDone(true);
  });
}

ElementPtr ListAdapterBase::RequestNext(std::optional<int> lastSeq, bool prev) {
  // With 20 elements stored, `lastSeq` 19 gives position 20, which isn't there yet and leads to a
  // request.
  int position = lastSeq ? *lastSeq + (prev ? -1 : 1) : 0;
  if (position >= 0 && position < int(list.size())) return list[std::size_t(position)];
  if (prev || isRequesting || isLast) return nullptr;
  Ask(false, [this](Elements result, bool last) {
    isLast = last;
    if (!result) return;
    for (auto& element : *result) StoreElement(element);
  });
  return nullptr;
}

void ListAdapterBase::StoreElement(const ElementPtr& data) {
  if (!byId.emplace(data->GetIdentifier(), data).second)
    return Engine::Log::Error("a list has two elements with the same identifier");
  data->Seq = int(list.size());
  list.push_back(data);
}

ElementPtr ListAdapterBase::Find(const ElementPtr& element) {
  auto found = std::find(list.begin(), list.end(), element);
  return found == list.end() ? nullptr : *found;
}

ElementPtr ListAdapterBase::Find(const ElementId& id) {
  auto found = byId.find(id);
  return found == byId.end() ? nullptr : found->second;
}

void ListAdapterBase::Remove(int seq) {
  if (seq < 0 || seq >= int(list.size())) return;
  auto gone = list.begin() + seq;
  byId.erase((*gone)->GetIdentifier());
  // Removing 2 from 0 to 4 turns 3 and 4 into 2 and 3.
  for (auto after = list.erase(gone); after != list.end(); ++after) --(*after)->Seq;
}

void ListAdapterBase::Clear() {
  list.clear();
  byId.clear();
  // A cleared list counts as complete, so `RequestNext` asks for nothing until an answer sets this
  // anew.
  isLast = true;
}

}  // namespace Tavi
