#pragma once

namespace Engine {

class SceneObject;

// A copy in no scene yet. Components get copies of their FIELDS; references into the tree point into the copy.
SceneObject& CopyTree(const SceneObject& source);

}  // namespace Engine
