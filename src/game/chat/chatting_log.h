// The chat's messages as a list on the screen.
#pragma once
#include "engine/canvas/text.h"
#include "game/chat/chatting_manager.h"
#include "ui/list/recycled_adapter.h"
#include "ui/list/recycled_element.h"

namespace Game {

struct ChattingUIMessageElement : Tavi::RecycledScrollViewElement {
  explicit ChattingUIMessageElement(ChattingMessagePtr element) : Element(std::move(element)) {}
  Tavi::ElementId GetIdentifier() const override {
    return std::int64_t(reinterpret_cast<std::intptr_t>(Element.get()));
  }
  ChattingMessagePtr Element;
};

class ChattingUIMessageElementUI : public Tavi::RecycledScrollViewElementUI {
 public:
  FIELDS(RecycledScrollViewElementUI, textChattingMessage)
  // Each message is as high as its text.
  Engine::Vector2 GetSize(const Tavi::RecycledScrollViewElement& element) override;

 private:
  void Set(const Tavi::ElementPtr& newElement) override;
  void SetMessage(const Tavi::RecycledScrollViewElement& element);

  Engine::Child<Engine::Text> textChattingMessage;
};

// Scrolls to each new message, unless the player is reading older ones.
class ScrollViewChattingUIMessages : public Tavi::SimpleRecycledScrollViewAdapter<ChattingUIMessageElement> {
 public:
  FIELDS(SimpleRecycledScrollViewAdapter<ChattingUIMessageElement>, endRange)
  void OnStart() override;

 private:
  void Request(bool refresh, Done onDone) override;
  void OnChanged();

  float endRange = 15;
};

}  // namespace Game
