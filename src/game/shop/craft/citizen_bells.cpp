/*
 * Plays one sound when the number of completed crafts rises, and another when the citizen's level
 * changes.
 */
#include "game/shop/craft/citizen_bells.h"

#include <utility>

#include "game/data/model/citizen_model.h"
#include "game/data/model/crafting_storage_model.h"
#include "game/data/model/model_manager.h"

namespace Game {

void CitizenBells::OnStart() {
  auto& models = ModelManager::Instance();
  auto& crafts = models.Crafts();
  readyBefore = crafts.CompletedCount();
  crafts.changed.Observe()
      .Subscribe([&crafts, this] {
        int now = crafts.CompletedCount();
        // The exchange stores the new count even when it has fallen, so with 2, 1, 2 the last step
        // rings again.
        if (now > std::exchange(readyBefore, now)) ready->Play();
      })
      .AddTo(this);
  models.Citizen().levelChanged.Observe().Skip(1).Subscribe([this] { level->Play(); }).AddTo(this);
}

}  // namespace Game
