/*
 * Lets the player type a name, checks it on confirmation and passes it on through `names`. Spaces
 * are removed while typing, and the button follows the length of the text. `Confirm` refuses
 * forbidden words and foreign scripts with a toast. Names that pass go to whoever subscribed to
 * `Set`, which can happen several times.
 */
#include "game/character/screens/ui_user_name_input.h"

#include <algorithm>

#include "engine/utf8.h"
#include "game/data/model/cbt_event_model.h"
#include "game/data/model/model_manager.h"
#include "game/screens/ui_manager_extension.h"
#include "rules/design/banned_words.h"
#include "rules/design/design_table.h"

namespace Game {

void UIUserNameInput::OnStart() {
  constexpr int longest = 10;
  UIUser::OnStart();
  inputField->SetCharacterLimit(longest);
  // Removes spaces anywhere in the text, so "A b c" becomes "Abc".
  inputField->SetValidator([](std::string text) {
    std::erase(text, ' ');
    return text;
  });
  inputField->Changed().Subscribe([this] { buttonConfirm->SetInteractable(IsConfirmable()); }).AddTo(this);
  buttonConfirm->Clicked().Subscribe([this] { Confirm(); }).AddTo(this);
}

// At least two UTF-16 units. A letter that takes two units by itself would pass here, but it has
// four bytes in UTF-8, and `IsValidLanguage` refuses it.
bool UIUserNameInput::IsConfirmable() const { return Engine::Utf16Length(inputField->GetText()) > 1; }

Engine::Observable<std::string> UIUserNameInput::Set() {
  inputField->SetPlaceholder(ModelManager::Instance().CBTEvent.referralCode);
  return names.AsObservable();
}

void UIUserNameInput::Confirm() {
  auto refuse = [](const char* reason) { UIManagerExtension::ShowToast("", GetString(reason)); };
  auto name = inputField->GetText();
  if (DesignManager::IsForbiddenUserName(name)) return refuse("ui_character_name_hasforbiddenwords");
  if (!IsValidLanguage(name)) return refuse("ui_character_name_has_forbidden_language");
  names.OnNext(name);
}

bool UIUserNameInput::IsValidLanguage(std::string_view username) {
  // Letters of the same number of bytes compare like their code points.
  struct Block {
    std::string_view first, last;
  };
  // The length is given because a view made from "\0" alone would be empty. No letter would then
  // match the first block's size, and ASCII names would be refused.
  static constexpr Block blocks[] = {{std::string_view("\0", 1), "\x7F"},
                                     {"\u1100", "\u11FF"},
                                     {"\u3040", "\u309F"},
                                     {"\u30A0", "\u30FF"},
                                     {"\u3130", "\u318F"},
                                     {"\u4E00", "\u9FFF"},
                                     {"\uAC00", "\uD7AF"}};
  for (auto rest = username; !rest.empty();) {
    auto letter = rest.substr(0, Engine::ByteOfLetter(rest, 1));
    bool isKnown = std::ranges::any_of(blocks, [&](auto& block) {
      // The size must match first, since byte order means nothing between letters of different
      // lengths. U+AC00 is EA B0 80 and lies in the last block, while "é" has two bytes and
      // matches none.
      return letter.size() == block.first.size() && letter >= block.first && letter <= block.last;
    });
    if (!isKnown) return false;
    rest.remove_prefix(letter.size());
  }
  // An empty name skips the loop, and is refused here.
  return !username.empty();
}

}  // namespace Game
