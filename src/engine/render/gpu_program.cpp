/*
 * Turns a pair of shader sources into a linked OpenGL program and sets its uniforms by name. The
 * constructor compiles both sources and links them, and throws if a step fails. Each `Set` finds
 * its uniform through `Place`, which asks OpenGL once for a name and then answers from `places`.
 */
#include "engine/render/gpu_program.h"

#include <GLES3/gl3.h>

#include <stdexcept>

#include "engine/render/matrix.h"

namespace Engine {

namespace {

unsigned Compile(GLenum kind, const char* source) {
  unsigned shader = glCreateShader(kind);
  // GLSL wants `#version` before all else, so the sources must leave it out. ES has no default
  // precision for shadow samplers.
  const char* parts[] = {"#version 300 es\nprecision highp float;\nprecision highp sampler2DShadow;\n", source};
  glShaderSource(shader, 2, parts, nullptr);
  glCompileShader(shader);
  int done = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &done);
  if (done) return shader;
  char text[2000] = "";
  glGetShaderInfoLog(shader, sizeof text, nullptr, text);
  throw std::runtime_error(std::string("shader: ") + text);
}

}  // namespace

GpuProgram::GpuProgram(const char* vertexSource, const char* fragmentSource) : name(glCreateProgram()) {
  for (unsigned shader : {Compile(GL_VERTEX_SHADER, vertexSource), Compile(GL_FRAGMENT_SHADER, fragmentSource)}) {
    glAttachShader(name, shader);
    // Only marks the shader for deletion: it lives on while it is attached to the program.
    glDeleteShader(shader);
  }
  glLinkProgram(name);
  int done = 0;
  glGetProgramiv(name, GL_LINK_STATUS, &done);
  if (!done) throw std::runtime_error("shaders don't fit together");
}

GpuProgram::~GpuProgram() { glDeleteProgram(name); }

void GpuProgram::Use() const { glUseProgram(name); }

// An unknown uniform gets -1, which is remembered too, and which OpenGL ignores when a value is
// set.
int GpuProgram::Place(const char* uniform) {
  auto found = places.find(uniform);
  if (found == places.end()) found = places.emplace(uniform, glGetUniformLocation(name, uniform)).first;
  return found->second;
}

void GpuProgram::Set(const char* uniform, int value) { glUniform1i(Place(uniform), value); }
void GpuProgram::Set(const char* uniform, float value) { glUniform1f(Place(uniform), value); }
void GpuProgram::Set(const char* uniform, float x, float y) { glUniform2f(Place(uniform), x, y); }
void GpuProgram::Set(const char* uniform, const Vector3& v) { glUniform3f(Place(uniform), v.x, v.y, v.z); }
void GpuProgram::Set(const char* uniform, const Color& c) { glUniform4f(Place(uniform), c.r, c.g, c.b, c.a); }
void GpuProgram::Set(const char* uniform, const Matrix4& m) { glUniformMatrix4fv(Place(uniform), 1, GL_FALSE, m.m); }

}  // namespace Engine
