/*
 * Fills the notice with its texts and starts the countdown that hides it.
 */
#include "game/chat/ui_chatting_gm_notice.h"

#include "engine/scene_object.h"
#include "engine/timers.h"
#include "rules/design/client_config.h"

namespace Game {

// Without a `title` object, the title text's own object is switched on or off instead.
void UIChattingGMNotice::Set(const std::string& newTitle, const std::string& message) {
  (title ? *title : textTitle->Object()).SetActive(!newTitle.empty());
  textTitle->SetText(newTitle);
  textMessage->SetText(message);
  lifetime = Engine::After(DesignManager::ClientConfig().EventToastPopupLifeTime).Subscribe([this] { Hide(); });
}

}  // namespace Game
