#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/world/copies.h"
#include "engine/world/spline_animate.h"
#include "rules/racing/racing_road.h"

namespace Engine {
class Material;
}

namespace Game {

// A piece of the track. Its object is a child of the generator's.
class RacingCircuitGeneratorRoad : public Engine::Component, public RacingRoadPiece {
 public:
  FIELDS(RacingRoadPiece)
  void InitStraight(int id, float length);
  void InitCorner(int id, float angle, float radius);
  // Resets the fields that its type doesn't use.
  void OnCreate() override;
};

// Builds a race track from its pieces: the road, a field on both sides, walls that hold cars back, and signs before the
// bends.
class RacingCircuitGenerator : public Engine::Component {
 public:
  FIELDS(Engine::Component, splineContainer, target, cornerGuide, roadWidth, fieldWidth, useCornerGuide, roadMaterial,
         fieldMaterial, fenceMaterial, tangentIn, tangentOut)

  // Adds a piece at the end, or at `siblingIndex`.
  void AddRoadStraight(float length, std::optional<int> siblingIndex = {});
  void AddRoadCorner(float angle, float radius);
  int GetNextRoadId() const;

  void GenerateSpline();
  void GenerateMesh();
  void RemoveMesh();
  const Engine::SplineContainer& Way() const { return *splineContainer; }

  void OnCreate() override { GenerateMesh(); }

 private:
  static constexpr float WallThickness = 4;
  struct Strip;
  struct Looks;
  std::vector<RacingCircuitGeneratorRoad*> Pieces() const;
  RacingCircuitGeneratorRoad& AddRoad(int id);
  void LoadPicture(const std::string& key, std::shared_ptr<Engine::Material> material);
  void GenerateChunk(int number, Looks& looks);
  void AddSurroundings(const RacingRoadChunk& chunk, Looks& looks) const;
  void GenerateCollider(Engine::SceneObject& parent, const Engine::Vector3& point1, const Engine::Vector3& point2,
                        bool isRight) const;
  void GenerateCornerGuides();

  Engine::Ref<Engine::SplineContainer> splineContainer;
  Engine::Ref<Engine::SceneObject> target, cornerGuide;
  float roadWidth = 20, fieldWidth = 10;
  bool useCornerGuide = true;
  std::string roadMaterial, fieldMaterial, fenceMaterial;  // textures, each for ten metres of the track
  Engine::Vector3 tangentIn{0, 0, -1}, tangentOut{0, 0, 1};
  int wallLayer = 0;
};

// Places copies of a template in a row along the track, such as posts, lamps or grandstands. The template is made to
// have the road on its left.
class RacingRoadside : public Engine::Copies {
 public:
  FIELDS(Copies, circuit, from, to, every, aside, isOnBothSides)

 private:
  void OnCreate() override;

  Engine::Ref<RacingCircuitGenerator> circuit;
  float from = 0, to = 0, every = 20;  // metres along the track; if `to` is 0, the row goes on to the end
  float aside = 15;
  bool isOnBothSides = true;
};

}  // namespace Game
