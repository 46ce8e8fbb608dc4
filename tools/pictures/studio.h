#pragma once
#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "engine/render/renderer.h"
#include "engine/render/window.h"
#include "support/content.h"
#include "tools/pictures/picture.h"

namespace Engine {
class Texture;
class SceneObject;
}  // namespace Engine

namespace Game {
class CharacterObjectDefault;
}

// Sets up models, camera and light, and takes pictures.
class Studio {
 public:
  // Models are searched for in `folders`, in this order. `all` is for pieces that show other pictures.
  Studio(std::vector<std::filesystem::path> folders, const std::vector<Picture>& all);

  // Leaves out tinted parts if they are in a picture of their own.
  std::shared_ptr<Engine::Texture> Take(const Picture& picture);
  std::shared_ptr<Engine::Texture> TakeTint(const Picture& picture);
  std::shared_ptr<Engine::Texture> TakeMask(const Picture& picture);

 private:
  enum class Show { All, Untinted, Mask };
  std::shared_ptr<Engine::Texture> Draw(const Picture& picture, Show show);
  void Stand(const std::vector<Model>& models);
  Engine::SceneObject& Make(const Model& model) const;
  void Dress(Game::CharacterObjectDefault& person, const Model& model);
  void Move(Game::CharacterObjectDefault& person, const Model& model) const;
  void Clear();
  std::filesystem::path Find(const std::string& model) const;
  void AddModels(Engine::Frame& frame, const Picture& picture, Show show);
  void AddPieces(Engine::Frame& frame, const Picture& picture, Show show);
  void AddPiece(Engine::Frame& frame, const Piece& piece, Engine::Vector2 size, Show show);
  const Picture& PictureOf(const std::string& name) const;

  std::vector<std::filesystem::path> folders;
  const std::vector<Picture>& all;
  ContentApp content;  // runs the game, in which people dress themselves
  std::vector<Engine::SceneObject*> roots;
  Engine::Window window{{.width = 64, .height = 64, .offscreen = true}};
  Engine::Renderer renderer{window};
};
