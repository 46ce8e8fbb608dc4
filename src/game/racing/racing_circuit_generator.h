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

// One piece of the track. Its object is a child of the generator's.
class RacingCircuitGeneratorRoad : public Engine::Component, public RacingRoadPiece {
 public:
  FIELDS(RacingRoadPiece)
  void InitStraight(int id, float length);
  void InitCorner(int id, float angle, float radius);
  // Clears what doesn't belong to its type.
  void OnCreate() override;
};

// Builds a race track of its pieces: road, field at both sides, walls that cars feel, and signs before the bends.
class RacingCircuitGenerator : public Engine::Component {
 public:
  FIELDS(Engine::Component, splineContainer, target, cornerGuide, roadWidth, fieldWidth, useCornerGuide, roadMaterial,
         fieldMaterial, fenceMaterial, tangentIn, tangentOut)

  // Behind the others, or among them.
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
  std::string roadMaterial, fieldMaterial, fenceMaterial;  // pictures of ten metres
  Engine::Vector3 tangentIn{0, 0, -1}, tangentOut{0, 0, 1};
  int wallLayer = 0;
};

// Stands things along the track, in a row: posts, lamps, tribunes. As their files have them, the road is on their left.
class RacingRoadside : public Engine::Copies {
 public:
  FIELDS(Copies, circuit, from, to, every, aside, isOnBothSides)

 private:
  void OnCreate() override;

  Engine::Ref<RacingCircuitGenerator> circuit;
  float from = 0, to = 0, every = 20;  // metres along the way; up to 0 is all of it
  float aside = 15;
  bool isOnBothSides = true;
};

}  // namespace Game
