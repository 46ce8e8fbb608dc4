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
  std::string of;  // a template or scene, by its path in the content or among the models that exist for pictures only
  Engine::Vector3 at, scale{1, 1, 1};
  float yaw = 0;
  std::string only;                  // of all its objects, the one that shows, with those below it
  std::vector<std::string> without;  // those that don't
  std::vector<Turn> turns;
  // A person, dressed as in the game: what the tables know of these numbers, and default clothes where they leave gaps.
  std::vector<int> looks, wears;
  // Of a person, so many seconds after its beginning: a clip, or a social motion by its number, which brings a face.
  std::string clip;
  int motion = 0;
  float time = 0;
};

// Something flat in front of the models. Its place is that of its middle, in shares of the picture from the lower left.
struct Piece : Engine::Record {
  FIELDS(Engine::Record, of, text, color, at, size, turn, radius, outline, cutFrom, cutTo, tinted)
  std::string of;    // another picture's pieces, in this piece's place and size
  std::string text;  // its height is the size's
  Engine::Color color = Engine::Color::White();
  Engine::Vector2 at{0.5f, 0.5f}, size{1, 1};
  float turn = 0, radius = 1;      // as a share of the largest possible one
  float outline = 0;               // only a line of this width, in pixels
  Engine::Vector2 cutFrom, cutTo;  // shows only between these two corners, unless they are the same
  bool tinted = false;
};

struct Picture : Engine::Record {
  FIELDS(Engine::Record, name, tint, tintedModelParts, hasMask, size, yaw, pitch, margin, metres, sky, ground, models,
         backdrop, pieces)
  std::string name;  // the file, without its ending
  // What the game colours: in a white picture of its own that lies on this one, or, in this one, told by a mask.
  std::string tint, tintedModelParts = "hair";
  bool hasMask = false;
  Engine::Vector2 size{128, 128};
  float yaw = 28, pitch = 20;  // from where the models are seen: 0 is their front
  float margin = 0.05f;
  float metres = 0;  // a map: what lies around the world's middle, so many metres from top to bottom
  Engine::Color sky = Engine::Color::Clear(), ground = Engine::Color::Clear();
  std::vector<Model> models, backdrop;  // the picture is as large as it takes to show the former
  std::vector<Piece> pieces;
};
