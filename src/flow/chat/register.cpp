/*
 * Registers the component classes of the chat and then runs `HandleChat`, so that one call to
 * `RegisterChat` does both.
 */
#include "flow/register.h"

#include "flow/chat/chatting_log.h"
#include "flow/chat/chatting_manager.h"
#include "flow/chat/panel_chatting.h"
#include "flow/chat/ui_chatting_gm_notice.h"

namespace Game {

void RegisterChat() {
  using Engine::ComponentClasses;
  ComponentClasses::Register<ChattingManager, ChattingUIMessageElementUI, PanelChatting, PanelChattingBasic,
                             PanelSpeechBalloon, ScrollViewChattingUIMessages, UIChattingGMNotice>();
  HandleChat();
}

}  // namespace Game
