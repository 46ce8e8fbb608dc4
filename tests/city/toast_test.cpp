/*
 * Shows toasts over an open screen, and checks their texts and when they end.
 */
#include <gtest/gtest.h>

#include "engine/canvas/canvas.h"
#include "game/screens/ui_manager_extension.h"
#include "support/game.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

using Game::UIManagerExtension;
using Tavi::UIManager;
using Tavi::UIUserType;

TEST(Toast, LiesOverTheScreenForAWhile) {
  PlayedGame game;
  game.EnterCity();
  auto& ui = UIManager::Instance();
  ui.Push(UIUserType::Option);
  UIManagerExtension::ShowToast("", "Hello");
  auto toast = ui.FindUI(UIUserType::ChattingGMNotice);
  EXPECT_EQ(toast->Canvas->sortingOrder, 2);
  EXPECT_EQ(game.Read("textMessage"), "Hello");
  EXPECT_FALSE(game.Sees("textTitle"));
  // The first toast would be 4 seconds old at the next check, the second only 2. The old end
  // mustn't hide the new toast.
  game.Pass(2);
  UIManagerExtension::ShowToast("News", "Hello again");
  game.Pass(2);
  EXPECT_EQ(game.Read("textTitle"), "News") << "the second has its own time";
  game.Pass(1.5);
  EXPECT_FALSE(toast->Root->IsActiveSelf());

  UIManagerExtension::ShowToast("", "Nobody sees this end");
  // Hiding the screens ends a toast for good: it doesn't return with them.
  ui.SetVisibilityUserAll(false);
  ui.SetVisibilityUserAll(true);
  EXPECT_FALSE(toast->Root->IsActiveSelf());
}
