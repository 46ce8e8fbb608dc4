#pragma once
#include <filesystem>
#include <memory>

namespace Engine {

class Texture;
class Window;
struct DrawCounts;
struct Frame;

// Draws frames with the OpenGL context of a window.
class Renderer {
 public:
  explicit Renderer(Window& window);
  ~Renderer();
  Renderer(const Renderer&) = delete;

  // The frame's resolution may differ from the window's.
  void Draw(const Frame& frame, int width, int height);
  // Shows the last frame, stretched to the window.
  void Present();

  // The pixels of the last frame, or null if there is none.
  std::shared_ptr<Texture> ReadBack();
  const DrawCounts& Counts() const;
  // Writes the last frame as a PNG file. False if there is none, or if the file can't be written.
  bool SavePicture(const std::filesystem::path& path);

 private:
  struct Parts;

  Window& window;
  std::unique_ptr<Parts> parts;
};

}  // namespace Engine
