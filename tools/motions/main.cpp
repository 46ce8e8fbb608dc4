// Makes the game's animation clips from poses: `motions [NAME...]`, in the project's folder. Each file below
// tools/motions makes the file with the same path in the content. With names, only files that have one of them in their
// path are made.
//
//   { "poses": { "ready": { "legs": [40, 8, 70], "arms": [30, 12, 60], "body": [14] } },
//     "clips": { "jump.fbx": { "length": 1, "keys": [[0, "ready"], [0.4, "top", { "air": 0.6 }], [1, "ready"]] } },
//     "states": [ … ] }                     a controller, whose clips have keys, too
//
// A pose only contains what it moves. All angles are in degrees:
//
//   arms, armL, armR   forward, away from the body, bend of the elbow, forearm turned inwards, forearm bent outwards
//   legs, legL, legR   forward, away from the body, bend of the knee, toes pointed down
//   body               leaning forward, turned right, bent left
//   head               nodding, turned right, tilted left
//   hips               metres to the right, metres ahead
//   turn               of the whole body, about x, y and z
//   air                metres between the ground and the lower sole, 0 by default
//   height             instead of `air`: height of the hips, for a body that turns over
//   reach              instead of `air`: height that the hand with the ball reaches
//   sound              file of a sound that starts at this moment
//   face               from this moment on: "glad", "sad", "startled", or "own" again
//   ball               in the "right" or "left" hand, on the "floor" below the hand, or on the "ground" between the
//                      feet, where it doesn't turn with the body
#include <cmath>
#include <cstdio>
#include <exception>
#include <filesystem>
#include <fstream>
#include <map>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/animation/animation_clip.h"
#include "engine/app.h"
#include "engine/files.h"
#include "engine/register.h"
#include "engine/scene_object.h"
#include "engine/template.h"
#include "game/character/figure_pose.h"
#include "game/register.h"
#include "ui/register.h"

using nlohmann::json;
using namespace Engine;

namespace {

constexpr float Step = 1 / 15.f, BallRadius = 0.12f;
const std::filesystem::path Sources = "tools/motions", Content = "content/remote";

struct Joint {
  std::string word, node;
  // For the axes x, y and z: the sign of the angle, and which of the word's numbers it is.
  Vector3 signs;
  int numbers[3];
};

const std::vector<Joint> Joints = {
    {"armL", "Bip001 L UpperArm", {-1, 0, -1}, {0, 0, 1}},
    {"armL", "Bip001 L Forearm", {-1, 1, -1}, {2, 3, 4}},
    {"armR", "Bip001 R UpperArm", {-1, 0, 1}, {0, 0, 1}},
    {"armR", "Bip001 R Forearm", {-1, -1, 1}, {2, 3, 4}},
    {"legL", "Bip001 L Thigh", {-1, 0, -1}, {0, 0, 1}},
    {"legL", "Bip001 L Calf", {1, 0, 0}, {2, 0, 0}},
    {"legR", "Bip001 R Thigh", {-1, 0, 1}, {0, 0, 1}},
    {"legR", "Bip001 R Calf", {1, 0, 0}, {2, 0, 0}},
    {"body", "Bip001 Spine1", {1, 1, 1}, {0, 1, 2}},
    {"head", "Bip001 Head", {1, 1, 1}, {0, 1, 2}},
    {"turn", "Bip001", {1, 1, 1}, {0, 1, 2}},
};

float NumberOf(const json& list, int index) { return index < int(list.size()) ? list[index].get<float>() : 0; }

double Rounded(float value) { return std::round(double(value) * 1000) / 1000 + 0.0; }

json KeyOf(float time, const Vector3& value) {
  return {Rounded(time), Rounded(value.x), Rounded(value.y), Rounded(value.z)};
}

// A pose of a clip, with `arms` and `legs` split into left and right.
struct Key {
  Key(const json& key, const json& poses) : time(key.at(0)) {
    for (std::size_t i = 1; i < key.size(); ++i) {
      auto& part = key[i].is_string() ? poses.at(key[i].get<std::string>()) : key[i];
      for (auto& [word, value] : part.items()) {
        if (word == "arms" || word == "legs")
          pose[word.substr(0, 3) + "L"] = pose[word.substr(0, 3) + "R"] = value;
        else
          pose[word] = value;
      }
    }
    if (pose.contains("air")) pose.erase("reach");
  }
  float time;
  json pose;
};

// The body of the game's characters. Clips are tried on it, to measure where hands and feet are.
class Body {
 public:
  Body() : object(Template::Parse(Bare().dump(), "body")->Instantiate()) {}

  // Gives the body the pose that a clip with these nodes has at this time.
  void Pose(const json& nodes, float time) {
    for (auto& [node, pose] : std::exchange(before, {})) {
      node->SetLocalPosition(pose.position);
      node->SetLocalRotation(pose.rotation);
    }
    auto clip = AnimationClip::Parse(json{{"length", 1}, {"nodes", nodes}}.dump(), "clip");
    for (auto& track : clip->tracks) {
      auto& node = Node(track.node);
      before.insert(before.begin(), {&node, Engine::Pose{node.LocalPosition(), node.LocalRotation()}});
      if (track.kind == track.Rotation)
        node.SetLocalRotation(Quaternion::FromEuler(track.At(time)));
      else
        node.SetLocalPosition(track.At(time));
    }
  }
  SceneObject& Node(const std::string& name) {
    if (auto* node = object.Find(name)) return *node;
    throw std::runtime_error("bodies have no " + name);
  }
  Vector3 Place(const std::string& node) { return Node(node).Position(); }
  Vector3 Hand(char side) { return Node(std::string("Bip001 ") + side + " Forearm").ToWorld({0, -0.27f, 0.05f}); }
  float LowestSole() {
    return std::min(Place("Bip001 L Foot").y, Place("Bip001 R Foot").y) - Game::FigurePose::FootHeight;
  }

 private:
  // This file has no animator, which would move the body by itself.
  static json Bare() { return json::parse(*ReadFile("content/local/Player/Body.json")); }

  SceneObject& object;
  std::vector<std::pair<SceneObject*, Engine::Pose>> before;
};

// A number that only some keys have, interpolated between them.
class Course {
 public:
  void Add(float time, float value) { track.keys.push_back({time, {value, 0, 0}, {}}), track.Smooth(); }
  bool IsEmpty() const { return track.keys.empty(); }
  float At(float time) const { return track.At(time).x; }

 private:
  AnimationClip::Track track{AnimationClip::Track::Position, "", {}};
};

class ClipMaker {
 public:
  ClipMaker(const json& source, const json& poses, Body& body) : clip(source), body(body) {
    for (auto& key : source.at("keys")) keys.emplace_back(key, poses);
    clip.erase("keys");
    length = clip.value("length", keys.back().time);
    clip["length"] = length;
  }

  json Make() {
    AddJoints();
    AddHips();
    AddBall();
    clip["nodes"] = nodes;
    AddCalls();
    return clip;
  }

 private:
  bool Has(const char* word) const {
    for (auto& key : keys)
      if (key.pose.contains(word)) return true;
    return false;
  }

  void AddJoints() {
    for (auto& joint : Joints)
      for (auto& key : keys) {
        if (!key.pose.contains(joint.word)) continue;
        auto& angles = key.pose[joint.word];
        auto angle = [&](int axis) { return NumberOf(angles, joint.numbers[axis]); };
        Vector3 turned{joint.signs.x * angle(0), joint.signs.y * angle(1), joint.signs.z * angle(2)};
        nodes[joint.node]["rotation"].push_back(KeyOf(key.time, turned));
      }
    // The ankles keep the soles level as far as they can.
    for (std::string side : {"L", "R"})
      for (auto& key : keys) {
        if (!key.pose.contains("leg" + side)) continue;
        auto& leg = key.pose["leg" + side];
        float ankle = Game::AnkleOf({NumberOf(leg, 0), 0, NumberOf(leg, 2)}) + NumberOf(leg, 3);
        nodes["Bip001 " + side + " Foot"]["rotation"].push_back(KeyOf(key.time, {0, 90, ankle}));
      }
  }

  template <class F>
  void Sample(const F& add) {
    int steps = std::max(1, int(std::ceil(length / Step)));
    bool still = keys.size() == 1;
    for (int i = 0; i <= (still ? 0 : steps); ++i) add(std::min(float(i) * length / float(steps), length));
  }

  void AddHips() {
    if (!Has("legL") && !Has("air") && !Has("reach") && !Has("hips") && !Has("height")) return;
    body.Pose(nodes, 0);
    float standing = body.Node("Bip001").LocalPosition().y;
    Course air, right, ahead, height;
    for (auto& key : keys) {
      auto& pose = key.pose;
      if (pose.contains("hips")) {
        right.Add(key.time, NumberOf(pose["hips"], 0));
        ahead.Add(key.time, NumberOf(pose["hips"], 1));
      }
      if (pose.contains("height")) height.Add(key.time, pose["height"]);
      if (pose.contains("reach")) {
        body.Pose(nodes, key.time);
        float hand = body.Hand(pose.value("ball", "") == "left" ? 'L' : 'R').y - body.LowestSole();
        air.Add(key.time, std::max(0.f, pose["reach"].get<float>() - hand));
      } else {
        air.Add(key.time, pose.value("air", 0.f));
      }
    }
    json places;
    Sample([&](float time) {
      body.Pose(nodes, time);
      float up = height.IsEmpty() ? standing + air.At(time) - body.LowestSole() : height.At(time);
      places.push_back(KeyOf(time, {right.At(time), up, ahead.At(time)}));
    });
    nodes["Bip001"]["position"] = places;
  }

  Vector3 BallAt(const std::string& where) {
    if (where == "right") return body.Hand('R');
    if (where == "left") return body.Hand('L');
    if (where == "floor") {
      auto hand = body.Hand(isLeft ? 'L' : 'R');
      return {hand.x, BallRadius, hand.z};
    }
    return {};
  }

  // The ball's node belongs to the right forearm, wherever the ball is.
  void AddBall() {
    if (!Has("ball")) return;
    struct Hold {
      float time;
      std::string where;
    };
    std::vector<Hold> holds;
    for (auto& key : keys)
      if (key.pose.contains("ball")) holds.push_back({key.time, key.pose["ball"]});
    for (auto& hold : holds) isLeft |= hold.where == "left";
    json places, turns;
    bool isLevel = holds[0].where == "ground";
    Sample([&](float time) {
      body.Pose(nodes, time);
      std::size_t next = 0;
      while (next < holds.size() && holds[next].time <= time) ++next;
      auto& before = holds[next ? next - 1 : 0];
      auto& after = holds[std::min(next, holds.size() - 1)];
      float share = after.time > before.time ? (time - before.time) / (after.time - before.time) : 0;
      // The ball falls faster and faster, and comes back slower and slower.
      if (after.where == "floor" && before.where != "floor") share = share * share * 0.4f + share * 0.6f;
      if (before.where == "floor" && after.where != "floor")
        share = 1 - (1 - share) * (1 - share) * 0.4f - (1 - share) * 0.6f;
      auto place = Lerp(BallAt(before.where), BallAt(after.where), share);
      auto& forearm = body.Node("Bip001 R Forearm");
      places.push_back(KeyOf(time, forearm.ToLocal(place)));
      if (isLevel) turns.push_back(KeyOf(time, Nearest(forearm.Rotation().Inverse().Euler(), turns)));
    });
    nodes["ball_catch_R"]["position"] = places;
    if (isLevel) nodes["ball_catch_R"]["rotation"] = turns;
  }

  void AddCalls() {
    static const std::map<std::string, std::vector<std::pair<const char*, const char*>>> calls = {
        {"glad", {{"face", "face_feel_eye_01_04"}, {"face", "face_feel_mouth_01_04"}}},
        {"sad", {{"face", "face_feel_eye_01_03"}, {"face", "face_feel_mouth_01_03"}}},
        {"startled", {{"face", "face_feel_mouth_01_02"}}},
        {"own", {{"facereset", "eye,mouth"}}},
    };
    auto add = [&](float time, const char* call, const std::string& with) {
      clip["events"].push_back({{"time", Rounded(time)}, {"call", call}, {"with", with}});
    };
    for (auto& key : keys) {
      if (key.pose.contains("sound"))
        add(key.time, "sfx", "Assets/Remote/Sound/" + key.pose["sound"].get<std::string>() + ".wav");
      if (key.pose.contains("face"))
        for (auto& [call, with] : calls.at(key.pose["face"])) add(key.time, call, with);
    }
  }

  // Adds whole turns to the angles, so that they are close to those of the last key.
  static Vector3 Nearest(Vector3 euler, const json& turns) {
    float* angles[] = {&euler.x, &euler.y, &euler.z};
    for (int i = 0; i < 3; ++i) {
      float last = turns.empty() ? 0 : turns.back()[i + 1].get<float>();
      *angles[i] -= 360 * std::round((*angles[i] - last) / 360);
    }
    return euler;
  }

  json clip, nodes = json::object();
  std::vector<Key> keys;
  Body& body;
  float length;
  bool isLeft = false;
};

void Write(const std::filesystem::path& path, const json& content) {
  std::filesystem::create_directories(path.parent_path());
  std::ofstream file(path);
  // A list gets a line for each element, so that it is readable, but not too long.
  if (!content.is_array()) return void(file << content.dump() << "\n");
  for (std::size_t i = 0; i < content.size(); ++i) file << (i ? ",\n " : "[") << content[i].dump();
  file << "]\n";
}

int Make(const std::filesystem::path& source, Body& body) {
  auto file = json::parse(*ReadFile(source));
  auto target = Content / std::filesystem::relative(source, Sources);
  auto poses = file.value("poses", json::object());
  int made = 0;
  auto clip = [&](const json& from) { return ++made, ClipMaker(from, poses, body).Make(); };
  if (file.contains("clips"))
    for (auto& [name, from] : file["clips"].items()) Write(target.parent_path() / name, clip(from));
  if (!file.contains("states")) return made;
  for (auto& state : file["states"])
    if (state.contains("clip") && state["clip"].is_object()) state["clip"] = clip(state["clip"]);
  Write(target, file["states"]);
  return made;
}

}  // namespace

int main(int count, char** arguments) try {
  App app;
  RegisterEngine();
  Tavi::RegisterFramework();
  Game::RegisterCharacter();
  Body body;
  int made = 0;
  for (auto& entry : std::filesystem::recursive_directory_iterator(Sources)) {
    bool isWanted = count < 2;
    for (int i = 1; i < count; ++i) isWanted |= entry.path().string().find(arguments[i]) != std::string::npos;
    if (isWanted && entry.path().extension() == ".json") made += Make(entry.path(), body);
  }
  std::printf("%d clips\n", made);
} catch (const std::exception& failure) {
  std::fprintf(stderr, "%s\n", failure.what());
  return 1;
}
