#pragma once
#include <map>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "engine/component_class.h"
#include "engine/fields.h"

namespace Server {

// Saved data: a record for each feature, stored by the name of its type.
//
//   struct Crafts : Engine::Record {
//     FIELDS(Engine::Record, running, experience)
//     ...
//   };
//   account.Of<Crafts>().experience += 5;
//
// Call `Of` each time instead of keeping the reference, since only the call marks the data for saving.
class States {
 public:
  States();
  States(const States&) = delete;

  template <class T>
  T& Of() {
    auto& state = states[Engine::Detail::TypeName<T>()];
    if (!state.record) {
      auto record = std::make_shared<T>();
      state = {record, Engine::KeyOf<T>(), Engine::FieldsOf(*record)};
      Restore(Engine::Detail::TypeName<T>(), state);
    }
    isTouched = true;
    return *static_cast<T*>(Checked(state, Engine::KeyOf<T>()));
  }

  // Whether something may have changed since the last `Write`.
  bool IsTouched() const { return isTouched; }
  void Touch() { isTouched = true; }
  const nlohmann::json& Write();
  void Read(const nlohmann::json& all);

 private:
  struct State {
    std::shared_ptr<void> record;
    Engine::TypeKey type = nullptr;
    std::vector<Engine::Field> fields;
  };
  void Restore(std::string_view name, const State& state);
  static void* Checked(const State& state, Engine::TypeKey type);

  std::map<std::string_view, State> states;
  std::shared_ptr<nlohmann::json> stored;  // includes records that no feature has asked for yet
  bool isTouched = false;
};

}  // namespace Server
