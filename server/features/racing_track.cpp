/*
 * Turns the scene files of the race track into a ring measured in metres. The constructor lays the
 * road from its pieces and samples its middle first, because finding the grid and the goal needs
 * both. Afterwards, `At` turns metres into a place on the road, while `Way` and `Aside` turn a
 * position back into metres along and across it. A missing file or named object throws.
 */
#include "server/features/racing_track.h"

#include <cmath>
#include <nlohmann/json.hpp>

#include "engine/files.h"
#include "engine/json_fields.h"
#include "rules/racing/racing_road.h"

namespace Server {

using Engine::Vector3;
using nlohmann::json;

static constexpr float Spacing = 5;

static json ReadScene(const std::filesystem::path& file) {
  auto text = Engine::ReadFile(file);
  if (!text) throw std::runtime_error("the race track lacks " + file.string());
  return json::parse(*text);
}

static const json& Named(const json& objects, const char* name) {
  for (auto& object : objects)
    if (object.value("name", "") == name) return object;
  throw std::runtime_error(std::string("the race track has no ") + name);
}

static Engine::Pose PoseOf(const json& object) {
  // A missing position or rotation counts as zero.
  auto read = [&](const char* key) { return object.contains(key) ? Engine::ToVector3(object.at(key)) : Vector3(); };
  return {read("position"), Engine::Quaternion::FromEuler(read("rotation"))};
}

// Null if the object has no such component.
static const json* ComponentOf(const json& object, const char* name) {
  for (auto& component : object.at("components"))
    if (component.at("is") == name) return &component;
  return nullptr;
}

static Game::RacingCarOption ReadCar(const json& car) {
  Game::RacingCarOption option;
  if (auto* options = ComponentOf(car, "CharacterObjectRacingCarOption"))
    Engine::ReadJson(*options, Engine::FieldsOf(option));
  return option;
}

static std::vector<Game::RacingRoadPiece> ReadPieces(const json& circuit) {
  std::vector<Game::RacingRoadPiece> pieces;
  for (auto& child : circuit.at("children"))
    if (auto* road = ComponentOf(child, "RacingCircuitGeneratorRoad"))
      Engine::ReadJson(*road, Engine::FieldsOf(pieces.emplace_back()));
  return pieces;
}

RacingTrack::RacingTrack(const std::filesystem::path& assets) {
  auto folder = assets / "Scene/Racing";
  car = ReadCar(ReadScene(folder / "Car.json"));
  auto design = ReadScene(folder / "Racing_Design.scene.json"), scene = ReadScene(folder / "Racing.scene.json");
  way = Game::LayRoad(ReadPieces(Named(design, "circuit"))).way;
  for (float at = 0; at < way.Length(); at += Spacing) middle.push_back(way.At(at / way.Length()).position);
  auto& slots = Named(scene, "grid");
  auto place = PoseOf(slots);
  for (auto& slot : slots.at("children")) {
    // Slots are relative to the grid, so its pose is applied to bring them into the scene's space.
    auto pose = PoseOf(slot);
    grid.push_back({place.position + place.rotation * pose.position, place.rotation * pose.rotation});
  }
  start = Locate(place.position);
  goal = Locate(PoseOf(Named(scene, "GateEnd")).position) - start;
  // The gate may come before the grid in the road's own count: with 1000 metres of road, a start
  // at 900 and a gate at 100, -800 becomes 200.
  if (goal < 0) goal += way.Length();
}

Engine::Spline::Place RacingTrack::At(float metres) const {
  return way.At(Engine::Repeat(start + metres, way.Length()) / way.Length());
}

float RacingTrack::BendAt(float metres) const {
  constexpr float span = 12;
  // Without heights, slopes don't count as bends.
  auto flat = [](const Vector3& v) { return Vector3(v.x, 0, v.z); };
  return Engine::SignedAngle(flat(At(metres - span / 2).forward), flat(At(metres + span / 2).forward), Vector3::Up()) /
         span;
}

// Takes the nearest sample and adds how far the position lies beyond it along the road. The result
// can fall slightly below zero or beyond the length, so callers wrap it.
float RacingTrack::Locate(const Vector3& position) const {
  std::size_t nearest = 0;
  for (std::size_t i = 1; i < middle.size(); ++i)
    if ((middle[i] - position).SquaredLength() < (middle[nearest] - position).SquaredLength()) nearest = i;
  float at = float(nearest) * Spacing;
  return at + Dot(position - middle[nearest], way.At(at / way.Length()).forward);
}

float RacingTrack::Way(float from, const Vector3& to) const {
  // At most half a lap either way, even if `from` has grown by whole laps: on 1000 metres, from
  // 990 to 10 gives 20, not -980.
  return std::remainder(Locate(to) - start - from, way.Length());
}

float RacingTrack::Aside(float metres, const Vector3& position) const {
  auto middle = At(metres);
  return Dot(position - middle.position, Cross(middle.up, middle.forward));
}

}  // namespace Server
