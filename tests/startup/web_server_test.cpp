#include <gtest/gtest.h>

#include "server/http_server.h"
#include "support/compress.h"
#include "support/game.h"
#include "support/own_assets.h"

// The server compresses everything and never sends only a part of a file. Its store also has an empty file, and one
// with an unusual name.
TEST(AStrangersWebServer, LeadsIntoTheCity) {
  OwnAssets assets;
  assets.Write("100% neu für 가 #1.txt", "new");
  assets.Write("empty.txt", "");
  auto device = std::make_shared<Device>(assets.folder);
  device->server->Http().ChangeAnswers([](auto& message, auto& answer) {
    message.headers.contains("range") ? void(answer = {416, ""}) : Compress(answer);
  });
  PlayedGame game(device);
  ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("buttonYes"); })) << game.WaitForNotice();
  game.server.Http().BreakNextAfter(100);
  game.Tap("buttonYes");
  EXPECT_EQ(game.WaitForNotice(), "Download stopped: The game will restart and go on from where it stopped.");
  game.Tap("buttonOk");
  game.Frames(5);
  game.ReachTitle();
  game.SignIn();
  EXPECT_TRUE(game.WaitForCity());
}
