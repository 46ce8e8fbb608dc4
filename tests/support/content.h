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
  // `language` is a two-letter code. The app downloads its files from the folder `assets`.
  explicit ContentApp(const std::string& language = "en", const std::filesystem::path& assets = "content/remote");
  ~ContentApp();

  // Runs frames until the stream delivers. If the stream fails, throws its error.
  void Await(const Engine::Observable<Engine::Unit>& stream);

  Player player;

 private:
  TestFolder folder;
  Server::IoThread io;
  Server::HttpServer http{io};
};
