#pragma once

namespace Engine {

class SceneObject;

// Returns a copy that isn't in any scene yet. Its components get copies of their FIELDS. References into the tree point
// into the copy.
SceneObject& CopyTree(const SceneObject& source);

}  // namespace Engine
