#pragma once
#include <string>
#include <vector>

#include "engine/fields.h"

// A joint that is turned for the picture.
struct Turn : Engine::Record {
  FIELDS(Engine::Record, joint, by)
  std::string joint;
  Engine::Vector3 by;  // degrees
};

struct Model : Engine::Record {
  FIELDS(Engine::Record, of, at, scale, yaw, only, without, turns, looks, wears, clip, motion, time)
  std::string of;  // path of a template or scene, in the content or in tools/pictures/models
  Engine::Vector3 at, scale{1, 1, 1};
  float yaw = 0;
  std::string only;                  // the only object that is shown, with its children
  std::vector<std::string> without;  // objects that aren't shown
  std::vector<Turn> turns;
  // For people: ids of looks and clothes in the design tables. Missing ones are replaced by defaults.
  std::vector<int> looks, wears;
  // For people: what they do, as it looks after `time` seconds. It is a clip, or the id of a social motion, which also
  // changes the face.
  std::string clip;
  int motion = 0;
  float time = 0;
};

// Something flat in front of the models. `at` is its middle. Places and sizes are fractions of the picture, from its
// lower left corner.
struct Piece : Engine::Record {
  FIELDS(Engine::Record, of, text, color, at, size, turn, radius, outline, cutFrom, cutTo, tinted)
  std::string of;    // another picture, whose pieces are drawn here in this size
  std::string text;  // as high as `size` says
  Engine::Color color = Engine::Color::White();
  Engine::Vector2 at{0.5f, 0.5f}, size{1, 1};
  float turn = 0, radius = 1;      // `radius` is a fraction of the largest possible one
  float outline = 0;               // if it isn't 0, only an outline of this width is drawn, in pixels
  Engine::Vector2 cutFrom, cutTo;  // if they differ, only the part between these two corners is drawn
  bool tinted = false;
};

struct Picture : Engine::Record {
  FIELDS(Engine::Record, name, tint, tintedModelParts, hasMask, size, yaw, pitch, margin, metres, sky, ground, models,
         backdrop, pieces)
  std::string name;  // the path of the file, without its extension
  // Parts that the game colours are either in a picture of their own, named `tint`, which the game lays over this one,
  // or they are in this one, and a mask tells where.
  std::string tint, tintedModelParts = "hair";
  bool hasMask = false;
  Engine::Vector2 size{128, 128};
  float yaw = 28, pitch = 20;  // camera angles; yaw 0 shows the models' front
  float margin = 0.05f;
  float metres = 0;  // if it isn't 0, the picture is a map of the world's middle, this many metres high
  Engine::Color sky = Engine::Color::Clear(), ground = Engine::Color::Clear();
  std::vector<Model> models, backdrop;  // only the models decide what fits into the picture
  std::vector<Piece> pieces;
};
