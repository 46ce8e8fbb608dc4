#include "character/register.h"

#include "character/figure.h"

namespace Game {

void RegisterCharacter() { Engine::ComponentClasses::Register<Figure>(); }

}  // namespace Game
