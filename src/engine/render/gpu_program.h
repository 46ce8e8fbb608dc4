#pragma once
#include <map>
#include <string>

namespace Engine {

struct Color;
struct Matrix4;
struct Vector3;

// A vertex and a fragment shader, linked together, and their uniforms.
class GpuProgram {
 public:
  GpuProgram(const char* vertexSource, const char* fragmentSource);
  ~GpuProgram();
  GpuProgram(const GpuProgram&) = delete;

  void Use() const;
  // These set a uniform. Call `Use` first.
  void Set(const char* name, int value);
  void Set(const char* name, float value);
  void Set(const char* name, float x, float y);
  void Set(const char* name, const Vector3& value);
  void Set(const char* name, const Color& value);
  void Set(const char* name, const Matrix4& value);
  int Place(const char* name);

 private:
  unsigned name;
  std::map<std::string, int, std::less<>> places;
};

}  // namespace Engine
