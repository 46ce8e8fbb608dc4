#pragma once
#include <filesystem>
#include <memory>

namespace Engine {

class Texture;
class Window;
struct DrawCounts;
struct Frame;

// Draws frames in a window's context.
class Renderer {
 public:
  explicit Renderer(Window& window);
  ~Renderer();
  Renderer(const Renderer&) = delete;

  // At a resolution of its own, whatever the window's size.
  void Draw(const Frame& frame, int width, int height);
  // Shows what was drawn, stretched over the window.
  void Present();

  // What was drawn last.
  std::shared_ptr<Texture> ReadBack();
  const DrawCounts& Counts() const;
  // Writes it as a PNG; false when the file can't be written.
  bool SavePicture(const std::filesystem::path& path);

 private:
  struct Parts;

  Window& window;
  std::unique_ptr<Parts> parts;
};

}  // namespace Engine
