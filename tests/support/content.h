#pragma once
#include <filesystem>
#include <string>

#include "engine/observable.h"
#include "server/http_server.h"
#include "server/io_thread.h"
#include "support/player.h"
#include "support/test_folder.h"

// An app that has the game's own content, downloaded from a local store.
class ContentApp {
 public:
  // The two letters of a language, and the folder of what is downloaded.
  explicit ContentApp(const std::string& language = "en", const std::filesystem::path& assets = "content/remote");
  ~ContentApp();

  // Frames until the stream has delivered; throws its error.
  void Await(const Engine::Observable<Engine::Unit>& stream);

  Player player;

 private:
  TestFolder folder;
  Server::IoThread io;
  Server::HttpServer http{io};
};
