/*
 * Feeds the messages of ChattingManager to a recycled list and sizes each element by its text. A
 * change in the manager leads to OnChanged, which refreshes the list and may then scroll, while
 * Request wraps the stored messages as elements.
 */
#include "game/chat/chatting_log.h"

#include "engine/rect_transform.h"
#include "engine/scene_object.h"
#include "engine/ticks.h"
#include "ui/list/recycled_scroll_view.h"
#include "ui/list/scroll_rect_custom.h"

namespace Game {

void ChattingUIMessageElementUI::SetMessage(const Tavi::RecycledScrollViewElement& element) {
  auto& message = *static_cast<const ChattingUIMessageElement&>(element).Element;
  textChattingMessage->SetText(message.ToMessageString());
  textChattingMessage->SetColor(message.GetMessageColor());
}

void ChattingUIMessageElementUI::Set(const Tavi::ElementPtr& newElement) {
  SetMessage(*newElement);
  auto type = static_cast<const ChattingUIMessageElement&>(*newElement).Element->Type;
  textChattingMessage->SetAlignment(type == ChattingMessageType::Normal ? Engine::TextAlign::Start
                                                                        : Engine::TextAlign::Middle);
}

Engine::Vector2 ChattingUIMessageElementUI::GetSize(const Tavi::RecycledScrollViewElement& element) {
  // Measuring writes the message into the element's own label, which replaces the text and colour
  // shown there until Set is called again.
  SetMessage(element);
  float width = Object().Rect()->Size().x;
  return {width, textChattingMessage->PreferredValues(width).y};
}

void ScrollViewChattingUIMessages::OnStart() {
  ChattingManager::Instance().Changed.Observe().Subscribe([this] { OnChanged(); }).AddTo(this);
}

void ScrollViewChattingUIMessages::Request(bool refresh, Done onDone) {
  std::vector<std::shared_ptr<ChattingUIMessageElement>> found;
  // A refresh already hands over the whole log, so a request without it has nothing to add and
  // answers with an empty list.
  if (refresh)
    for (auto& message : ChattingManager::Instance().Get())
      found.push_back(std::make_shared<ChattingUIMessageElement>(message));
  onDone(std::move(found), true);
}

void ScrollViewChattingUIMessages::OnChanged() {
  auto* scroll = View ? View->ScrollRect() : nullptr;
  if (!scroll || !scroll->Content()) return;
  auto& content = *scroll->Content();
  // Must be worked out before Refresh, since the new message changes the content that is measured
  // here.
  bool follows = content.Size().y - content.AnchoredPosition().y < endRange;
  View->Refresh(false);
  if (!follows) return;
  // The position is set once, at the end of the frame, so that the refreshed list comes first.
  Engine::EveryTick(Engine::Tick::EndOfFrame)
      .First()
      .Subscribe([scroll] { scroll->SetNormalizedPosition(0, 1); })
      .AddTo(this);
}

}  // namespace Game
