#pragma once
#include <initializer_list>
#include <string>
#include <vector>

#include "support/test_app.h"

// An engine with scenes of the content folder. What they name is loaded from there too.
class SceneFiles : public TestApp {
 public:
  SceneFiles(const std::string& folder, std::initializer_list<std::string> files);
};
