/*
 * Enters the chat's component classes in the engine's registry and then runs `HandleChat`, so that
 * a caller needs just `RegisterChat` for both steps.
 */
#include "game/register.h"

#include "game/chat/chatting_log.h"
#include "game/chat/chatting_manager.h"
#include "game/chat/panel_chatting.h"
#include "game/chat/ui_chatting_gm_notice.h"

namespace Game {

void RegisterChat() {
  using Engine::ComponentClasses;
  ComponentClasses::Register<ChattingManager, ChattingUIMessageElementUI, PanelChatting, PanelChattingBasic,
                             PanelSpeechBalloon, ScrollViewChattingUIMessages, UIChattingGMNotice>();
  HandleChat();
}

}  // namespace Game
