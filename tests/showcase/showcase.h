#pragma once
#include <memory>
#include <vector>

#include "engine/render/frame.h"
#include "engine/render/material.h"
#include "engine/render/mesh.h"

// A small park with a figure in it, and a canvas on top: a bit of everything that can be drawn.
class Showcase {
 public:
  Showcase();

  Engine::Frame Draw(int width, int height);

 private:
  using Place = Engine::Matrix4;

  void Add(std::shared_ptr<const Engine::Mesh> mesh, std::shared_ptr<Engine::Material> material, const Place& place);
  void BuildGround();
  void BuildHouse();
  void BuildTree(const Engine::Vector3& at, float size);
  void BuildFigure(const Engine::Vector3& at, float yaw, unsigned shirt, float swing);
  void DrawBar(Engine::CanvasPainter& canvas, float width, float height);
  void DrawChat(Engine::CanvasPainter& canvas);
  void DrawCard(Engine::CanvasPainter& canvas, float width);

  struct Thing {
    std::shared_ptr<const Engine::Mesh> mesh;
    std::shared_ptr<Engine::Material> material;
    Place place;
  };
  std::vector<Thing> things;
  std::shared_ptr<Engine::Texture> portrait, checks;
};
